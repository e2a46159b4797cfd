import type { FieldWork } from '../../../domain/works/field-work';
import type { LocalDb } from '../../../store/local-db';
import { staffMemberIdOf, type PersonAtWork } from '../hours/staff-member-id';

/** Those that are this person's: until the next pull the device holds the works of whoever had it before. */
export function worksOf(db: LocalDb, { locationId, userId }: PersonAtWork, works: readonly FieldWork[]): FieldWork[] {
  const staffId = staffMemberIdOf(db, locationId, userId);
  return works.filter(({ assignedStaffIds }) => staffId === undefined || assignedStaffIds.some((id) => id === staffId));
}
