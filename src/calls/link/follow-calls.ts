import type { PhoneCaller, PhoneNews } from '../../platform/hands-free/link-to-phone';
import { log } from '../../platform/log';
import { recordCall, type CallRecord } from '../../store/calls/call-history';
import { recognizeCaller } from '../../store/calls/callers';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { CallAtHand } from './call-at-hand';
import { applyCiev, NO_CALL, type CallIndicators } from './apply-ciev';

/** Shows who is calling, and writes down how each call from outside has ended, whatever the screens show. */
export function followCalls(db: LocalDb, atHand: CallAtHand): Omit<PhoneNews, 'lost'> {
  let now: CallIndicators = NO_CALL;
  /** Who has called, until their call is over: calls that the staff make come after, and are nobody's. */
  let waiting: PhoneCaller | null = null;

  return {
    calling(caller) {
      // A phone that comes back into reach announces the same call again, which the operator may have ignored.
      if (waiting?.number === caller.number) return;
      waiting = caller;
      atHand.rings(caller);
    },
    indicator(line) {
      const change = applyCiev(line, now);
      if (!change) return;
      now = change;
      if (waiting && change.callActive) atHand.becomes('answered');
      if (!change.outcome) return;
      if (waiting) atHand.becomes(change.outcome === 'missed' ? 'missed' : 'ended');
      const phoneNumber = waiting?.number;
      waiting = null;
      if (!phoneNumber) return;
      const call = { at: houseInstant(), phoneNumber, outcome: change.outcome };
      void onceDiskIsWell(() => writeDown(db, call)).catch((error) =>
        log.error('chiamate: cronologia non scritta', error),
      );
    },
  };
}

function writeDown(db: LocalDb, call: Pick<CallRecord, 'at' | 'outcome' | 'phoneNumber'>): void {
  const locationId = readSelectedLocationId(db);
  const customerId = locationId && recognizeCaller(db, locationId, call.phoneNumber).customerId;
  recordCall(db, { ...call, customerId });
}
