import { DAY_MS, HOUR_MS } from '../../../domain/time/time-zone';
import type { FieldWork } from '../../../domain/works/field-work';
import type { NoticeData, ScheduledNotice } from '../../../platform/notifications/notification-service';
import {
  cancelScheduled,
  listScheduled,
  notificationPermissionGranted,
  scheduleLocal,
} from '../../../platform/notifications/notifications';
import type { LocalDb } from '../../../store/local-db';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { readFieldWorksBetween, readOverdueFieldWorks } from '../store/field-works';
import { planReminders } from './plan-reminders';
import type { WorkReminder } from './plan-reminders';
import { reconcileReminders, reminderSignature } from './reconcile-reminders';
import type { ScheduledReminder } from './reconcile-reminders';

const KIND = 'workReminder';
const DAYS_BEHIND = 1;
const DAYS_AHEAD = 8;

/** Android may be this late with a reminder, to save power: until then it isn't lost, and must not be taken back. */
const MOST_LATE_MS = HOUR_MS;

export interface PersonAtWork {
  locationId: string;
  userId: string | null;
  /** Whether they may see works of their own at all. */
  hasWorks: boolean;
}

/** Brings what the device will remind of in line with the works that it holds for whoever is at work. */
export async function syncLocalReminders(db: LocalDb, person: PersonAtWork, now: Date): Promise<void> {
  if (!(await notificationPermissionGranted())) return;
  const { locationId } = person;
  const planned = planReminders({
    works: person.hasWorks ? worksAround(db, locationId, now).filter(isFor(db, person)) : [],
    now: new Date(now.getTime() - MOST_LATE_MS),
    timeZone: readLocationTimeZone(db, locationId),
    locationId,
  });
  const { cancel, schedule } = reconcileReminders(planned, (await listScheduled()).flatMap(readScheduled));
  for (const id of cancel) await cancelScheduled(id);
  for (const reminder of schedule) {
    const at = new Date(reminder.at);
    // What was due by now has been shown.
    if (at.getTime() > Date.now()) await scheduleLocal({ ...reminder, at, data: dataOf(reminder) });
  }
}

/** Until the next pull the device holds the works of whoever had it before. */
function isFor(db: LocalDb, { locationId, userId }: PersonAtWork): (work: FieldWork) => boolean {
  const staffId = staffMemberIdOf(db, locationId, userId);
  return ({ assignedStaffIds }) => staffId === undefined || assignedStaffIds.some((id) => id === staffId);
}

function worksAround(db: LocalDb, locationId: string, now: Date): FieldWork[] {
  const daysFromNow = (days: number) => new Date(now.getTime() + days * DAY_MS).toISOString();
  const near = readFieldWorksBetween(db, locationId, daysFromNow(-DAYS_BEHIND), daysFromNow(DAYS_AHEAD));
  const all = [...near, ...readOverdueFieldWorks(db, locationId)];
  return [...new Map(all.map((work) => [work.id, work])).values()];
}

const dataOf = (reminder: WorkReminder): NoticeData => ({
  ...reminder.data,
  kind: KIND,
  reminderId: reminder.id,
  at: reminder.at,
  signature: reminderSignature(reminder),
});

function readScheduled({ id, data: { kind, at, signature } }: ScheduledNotice): ScheduledReminder[] {
  if (kind !== KIND) return [];
  return [{ id, at: typeof at === 'string' ? at : '', ...(typeof signature === 'string' && { signature }) }];
}
