import { isActiveOn, localMoment, type Schedule } from '../time/schedules';
import type { Instant } from '../time/time-zone';

/** The tables laid at the instant, and those to keep whatever their schedule: somebody still sits there. */
export function visibleTables<Table extends { id: string; floorId: string | null; schedule: Schedule }>(
  tables: readonly Table[],
  floors: readonly { id: string; schedule: Schedule }[],
  instant: Instant,
  timeZone: string,
  keep: ReadonlySet<string>,
): Table[] {
  const moment = localMoment(instant, timeZone);
  const closedFloors = new Set<string | null>(
    floors.filter(({ schedule }) => !isActiveOn(schedule, moment)).map(({ id }) => id),
  );
  return tables.filter(
    ({ id, floorId, schedule }) => keep.has(id) || (!closedFloors.has(floorId) && isActiveOn(schedule, moment)),
  );
}
