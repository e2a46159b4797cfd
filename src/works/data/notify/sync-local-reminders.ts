import { DAY_MS } from '../../../domain/time/time-zone';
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
import { readFieldWorksBetween, readOverdueFieldWorks } from '../store/field-works';
import { planReminders } from './plan-reminders';
import type { WorkReminder } from './plan-reminders';
import { reconcileReminders, reminderSignature } from './reconcile-reminders';
import type { ScheduledReminder } from './reconcile-reminders';

const KIND = 'workReminder';
const DAYS_BEHIND = 1;
const DAYS_AHEAD = 8;

/** Brings what the device will remind of in line with the works that it holds. */
export async function syncLocalReminders(db: LocalDb, locationId: string, now: Date): Promise<void> {
  if (!(await notificationPermissionGranted())) return;
  const works = worksAround(db, locationId, now);
  const planned = planReminders({ works, now, timeZone: readLocationTimeZone(db, locationId), locationId });
  const { cancel, schedule } = reconcileReminders(planned, (await listScheduled()).flatMap(readScheduled));
  for (const id of cancel) await cancelScheduled(id);
  for (const reminder of schedule)
    await scheduleLocal({ ...reminder, at: new Date(reminder.at), data: dataOf(reminder) });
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
