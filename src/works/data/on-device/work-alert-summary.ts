import type { LocalDb } from '../../../store/local-db';
import { houseNow } from '../../../store/server-clock';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { stuckWorkCommands } from '../stuck/stuck-commands';
import { readToday } from '../today/read-today';
import { useFieldWorkSourceIfAny } from './field-work-provider';
import { mayUseWorks } from './may-use-works';
import { useDeviceChanges, useKept } from './use-device-read';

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

/** Null without a location, and where no provider stands above. */
export function useWorkAlertSummary(locationId: string | null): WorkAlertSummary | null {
  const source = useFieldWorkSourceIfAny();
  const changes = useDeviceChanges(source);
  return useKept(
    () => (source && locationId ? readWorkAlertSummary(source.db, locationId, houseNow()) : null),
    [source, locationId, ...changes],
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
