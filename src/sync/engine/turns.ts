import type { QueuedCommand } from '../outbox/queue/queued-command';
import { heldUntilMs } from '../outbox/held-commands';
import { backoffMs } from './pass-loop';

/**
 * Each command waits out its own refusals. Every tap asks for a pass: on a busy till, a cloud that stumbled for half a
 * minute would otherwise have refused every order so often that a person had to see to it.
 */
export const dueAtMs = ({ id, attempts, updatedAt }: QueuedCommand): number =>
  attempts === 0 ? heldUntilMs(id) : Date.parse(updatedAt) + backoffMs(attempts) || 0;

/** How long until one of them has its turn; null when none waits. */
export function msToNextTurn(commands: readonly QueuedCommand[], now: number): number | null {
  // One may have come due since the pass looked for it.
  const waits = commands.map((command) => Math.max(dueAtMs(command) - now, 1));
  return waits.length > 0 ? Math.min(...waits) : null;
}
