import { HOUR_MS } from '../../../domain/time/time-zone';
import type { NoticeData, ScheduledNotice } from '../../../platform/notifications/notification-service';
import {
  cancelScheduled,
  listScheduled,
  notificationPermissionGranted,
  scheduleLocal,
} from '../../../platform/notifications/notifications';
import type { LocalDb } from '../../../store/local-db';
import { hasPermission } from '../../../store/permissions/active-permissions';
import { houseNow, isHouseTimeSure, onDeviceClock } from '../../../store/server-clock';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import type { PersonAtWork } from '../hours/staff-member-id';
import { readLocationFieldWorks } from '../store/field-works';
import { worksOf } from '../store/works-of';
import { planReminders, type WorkReminder } from './plan-reminders';
import { reconcileReminders, reminderSignature, type ScheduledReminder } from './reconcile-reminders';

const KIND = 'workReminder';

/** Android may be this late with a reminder, to save power: until then it isn't lost, and must not be taken back. */
const MOST_LATE_MS = HOUR_MS;

/** What there is to remind somebody of, by the works that the device holds. */
export function readReminders(db: LocalDb, person: PersonAtWork, now: Date): WorkReminder[] {
  const { locationId } = person;
  const mayHaveWorks = hasPermission(db, locationId, 'workSelf.read');
  return planReminders({
    works: mayHaveWorks ? worksOf(db, person, readLocationFieldWorks(db, locationId)) : [],
    // As long as nobody knows what day it is, no reminder counts as past, and all stay as they are.
    now: new Date(isHouseTimeSure() ? now.getTime() - MOST_LATE_MS : 0),
    timeZone: readLocationTimeZone(db, locationId),
    locationId,
  });
}

/** Has the device remind of these, and of nothing else about works. Its alarms go by its own clock, however wrong. */
export async function scheduleReminders(reminders: readonly WorkReminder[]): Promise<void> {
  if (!(await notificationPermissionGranted())) return;
  const planned = reminders.map((reminder) => ({
    ...reminder,
    at: onDeviceClock(new Date(reminder.at)).toISOString(),
  }));
  const { cancel, schedule } = reconcileReminders(planned, (await listScheduled()).flatMap(readScheduled));
  for (const id of cancel) await cancelScheduled(id);
  for (const reminder of schedule) {
    const at = new Date(reminder.at);
    // What was due by now has been shown.
    if (at > onDeviceClock(houseNow())) await scheduleLocal({ ...reminder, at, data: dataOf(reminder) });
  }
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
