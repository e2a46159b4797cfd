import { isOpenWork } from '../../../domain/works/field-work';
import { dayOfInstant, daysAround } from '../../../domain/works/times/days-in-zone';
import type { LocalDb } from '../../../store/local-db';
import { readFieldWork, readFieldWorksBetween, readOverdueFieldWorks } from '../store/field-works';
import { readWorkBlock } from '../store/work-block';
import type { WorkBlock } from '../store/work-block';
import { todayView } from './today-view';
import type { TodayView } from './today-view';

/** The day of `now` as the device knows it: the works read are those of the day that is shown. */
export function readToday(db: LocalDb, locationId: string, timeZone: string, now: Date): TodayView {
  const { from, to } = daysAround(dayOfInstant(now, timeZone)!, -1, 1, timeZone)!;
  const works = [...readFieldWorksBetween(db, locationId, from, to), ...readOverdueFieldWorks(db, locationId)];
  return todayView(works, readStandingBlock(db, locationId), now, timeZone, null);
}

/** Whoever closes the last overdue work without a network may go on: the cloud lifts its block once it hears of it. */
function readStandingBlock(db: LocalDb, locationId: string): WorkBlock | null {
  const block = readWorkBlock(db, locationId);
  if (!block || block.overdueIds.length === 0) return block;
  const isClosed = (id: string) => {
    const work = readFieldWork(db, id);
    return work !== null && !isOpenWork(work);
  };
  return block.overdueIds.every(isClosed) ? { ...block, blocked: false } : block;
}
