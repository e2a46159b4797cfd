import { MINUTE_MS, type Instant } from '../../domain/time/time-zone';

export const ENTRY_WARNING_WINDOW_MS = 5 * MINUTE_MS;

/** Whether somebody else has just worked on the order that is being opened. */
export function shouldWarnOnEntry(
  lastChange: { actorUserId: string | null; at: Instant } | null | undefined,
  currentUserId: string | null,
  now: Instant,
): boolean {
  if (!lastChange || (currentUserId && currentUserId === lastChange.actorUserId)) return false;
  const age = Number(now) - Number(lastChange.at);
  return age >= 0 && age < ENTRY_WARNING_WINDOW_MS;
}
