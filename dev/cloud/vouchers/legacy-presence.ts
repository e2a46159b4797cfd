import type { CloudContext } from '../context';
import type { PresenceCodeRecord } from './records';

/** A person's code, good for one meal a day. A location that takes no such codes knows none. */
export function redeemLegacyPresence(
  { locationId, code }: { locationId: string; code: string },
  { state, nextInstant }: CloudContext,
): { status: string } {
  const known = [...state.presenceCodes].filter(({ locationIds }) => locationIds.includes(locationId));
  if (known.length === 0) return { status: 'NOT_CONFIGURED' };
  const presence: PresenceCodeRecord | undefined = known.find(({ id }) => id === code);
  if (!presence) return { status: 'INVALID' };
  const today = nextInstant().slice(0, 'YYYY-MM-DD'.length);
  if (presence.usedOn === today) return { status: 'USED' };
  state.presenceCodes.put({ ...presence, usedOn: today });
  return { status: 'CONFIRMED' };
}
