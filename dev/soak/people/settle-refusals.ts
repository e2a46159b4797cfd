import type { LocalDb } from '../../../src/store/local-db';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { resumeParked, retryFlagged } from '../../../src/sync/outbox/queue/command-moves';
import { flaggedCommands, type FlaggedCommand } from '../../../src/sync/outbox/queue/outbox-queries';
import { discardFlaggedGesture } from '../../../src/sync/send/discards/discard-flagged';

/** Somebody tries once more what the cloud wouldn't take, and gives up what it won't take then. */
export function createRefusalDesk(note: (what: string, ...facts: unknown[]) => void) {
  const tried = new Set<string>();
  return function settle(
    { db, engine }: { db: LocalDb; engine: SyncEngine },
    look: (refused: FlaggedCommand) => void = () => {},
  ): void {
    for (const refused of flaggedCommands(db)) {
      const { id, kind, orderId, rule, lastError } = refused;
      note('is told', { kind, orderId, rule, lastError });
      look(refused);
      // The opening of an order may come back under another id.
      const deed = kind === 'createOrder' ? `${kind} ${orderId}` : id;
      if (tried.has(deed)) discardFlaggedGesture(db, refused);
      else retryFlagged(db, id);
      tried.add(deed);
    }
    resumeParked(db);
    engine.kick();
  };
}
