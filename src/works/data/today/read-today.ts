import { isOpenWork } from '../../../domain/works/field-work';
import { dayOfInstant, daysAround } from '../../../domain/works/times/days-in-zone';
import type { LocalDb } from '../../../store/local-db';
import type { PersonAtWork } from '../hours/staff-member-id';
import { readFieldWork, readFieldWorksBetween, readOverdueFieldWorks } from '../store/field-works';
import { readWorkBlock, type WorkBlock } from '../store/work-block';
import { worksOf } from '../store/works-of';
import { todayView, type TodayView } from './today-view';

/** Somebody's day as the device knows it: the works read are those of the day of `now`, and of the night before. */
export function readToday(db: LocalDb, person: PersonAtWork, timeZone: string, now: Date): TodayView {
  const { locationId } = person;
  const { from, to } = daysAround(dayOfInstant(now, timeZone)!, -1, 1, timeZone)!;
  const works = [...readFieldWorksBetween(db, locationId, from, to), ...readOverdueFieldWorks(db, locationId)];
  return todayView(worksOf(db, person, works), readStandingBlock(db, person), now, timeZone, null);
}

/**
 * Whoever closes the last overdue work without a network may go on: the cloud lifts its block once it hears of it. So may
 * whoever takes the device over from somebody who is blocked.
 */
function readStandingBlock(db: LocalDb, person: PersonAtWork): WorkBlock | null {
  const block = readWorkBlock(db, person.locationId);
  if (!block || block.overdueIds.length === 0) return block;
  const isSettled = (id: string) => {
    const work = readFieldWork(db, id);
    return work !== null && !worksOf(db, person, [work]).some(isOpenWork);
  };
  return block.overdueIds.every(isSettled) ? { ...block, blocked: false } : block;
}
