import { useSyncExternalStore } from 'react';
import type { LocalDb } from '../../../store/local-db';
import { houseNow } from '../../../store/server-clock';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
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
  return useStored(
    (db) => (locationId ? readWorkAlertSummary(db, locationId, houseNow()) : null),
    [locationId, status],
  );
}

const NOTHING = { works: [], blocked: false, deadlineAt: null };

/** Late works are told to those who may close them; what is stuck needs somebody, whoever it is. */
export function readWorkAlertSummary(db: LocalDb, locationId: string, now: Date): WorkAlertSummary {
  const timeZone = readLocationTimeZone(db, locationId);
  const overdue = mayUseWorks(db, locationId) ? readToday(db, locationId, timeZone, now).overdue : NOTHING;
  return {
    toClose: overdue.works.length,
    blocked: overdue.blocked,
    deadlineAt: overdue.deadlineAt,
    timeZone,
    queueIssues: stuckWorkCommands(db).length,
  };
}
