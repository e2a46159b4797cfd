import { useSyncExternalStore } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { LocalDb } from '../../../store/local-db';
import { houseNow } from '../../../store/server-clock';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import type { PersonAtWork } from '../hours/staff-member-id';
import { stuckWorkCommands } from '../stuck/stuck-commands';
import { readToday } from '../today/read-today';
import { mayUseWorks } from './may-use-works';

/** What the app bar warns about. */
export interface WorkAlertSummary {
  toClose: number;
  blocked: boolean;
  /** By when the first of the works has to be closed. */
  deadlineAt: string | null;
  timeZone: string;
  /** Gestures that don't leave by themselves. */
  queueIssues: number;
}

/** Null without a location. */
export function useWorkAlertSummary(locationId: string | null): WorkAlertSummary | null {
  const { engine } = useTill();
  // A deadline passes without any change on the device.
  const status = useSyncExternalStore(engine.subscribe, engine.status, engine.status);
  const userId = useTillAccounts().active?.userId ?? null;
  return useStored(
    (db) => (locationId ? readWorkAlertSummary(db, { locationId, userId }, houseNow()) : null),
    [locationId, userId, status],
  );
}

const NOTHING = { works: [], blocked: false, deadlineAt: null };

/** Late works are told to those who may close them; what is stuck needs somebody, whoever it is. */
export function readWorkAlertSummary(db: LocalDb, person: PersonAtWork, now: Date): WorkAlertSummary {
  const { locationId } = person;
  const timeZone = readLocationTimeZone(db, locationId);
  const overdue = mayUseWorks(db, locationId) ? readToday(db, person, timeZone, now).overdue : NOTHING;
  return {
    toClose: overdue.works.length,
    blocked: overdue.blocked,
    deadlineAt: overdue.deadlineAt,
    timeZone,
    queueIssues: stuckWorkCommands(db).length,
  };
}
