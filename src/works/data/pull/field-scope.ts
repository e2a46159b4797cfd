import type { PermissionKey } from '../../../domain/permission-keys';
import { DAY_MS, instantAtWallTime, startOfDay, wallTimeAt } from '../../../domain/time/time-zone';

interface FieldPullScope {
  /** Whether this person's works are kept on the device at all. */
  enabled: boolean;
  /** The assets too, which tasks do without. */
  assets: boolean;
}

export function fieldPullScope(permissions: readonly PermissionKey[]): FieldPullScope {
  const assets = permissions.includes('workSelf.read');
  return { enabled: assets || permissions.includes('tasks.self'), assets };
}

const DAYS_BEFORE = 1;
const DAYS_AFTER = 7;

/** From the first instant of yesterday to the last of a week from today, as the location's calendar has them. */
export function fieldWindowOf(now: Date, timeZone: string): { from: string; to: string } {
  const today = startOfDay(wallTimeAt(now, timeZone));
  const instant = (wall: number) => new Date(instantAtWallTime(wall, timeZone)).toISOString();
  return { from: instant(today - DAYS_BEFORE * DAY_MS), to: instant(today + (DAYS_AFTER + 1) * DAY_MS - 1) };
}
