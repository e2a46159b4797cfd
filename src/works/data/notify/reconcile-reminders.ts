import { MINUTE_MS } from '../../../domain/time/time-zone';
import type { WorkReminder } from './plan-reminders';

/** What the device has been told already. */
export interface ScheduledReminder {
  id: string;
  at: string;
  signature?: string;
}

/** Changes with whatever of a reminder is shown or opened. */
export const reminderSignature = ({ title, body, data }: WorkReminder): string =>
  JSON.stringify([title, body, data.locationId, data.workId ?? null]);

/** One that changed is cancelled and scheduled anew; one that didn't is left alone. */
export function reconcileReminders(
  planned: readonly WorkReminder[],
  scheduled: readonly ScheduledReminder[],
): { cancel: string[]; schedule: WorkReminder[] } {
  const plannedById = new Map(planned.map((reminder) => [reminder.id, reminder]));
  const stays = ({ id, at, signature }: ScheduledReminder) => {
    const reminder = plannedById.get(id);
    // The device's clock runs a little differently from the house's.
    if (!reminder || !(Math.abs(Date.parse(reminder.at) - Date.parse(at)) < MINUTE_MS)) return false;
    return signature === undefined || signature === reminderSignature(reminder);
  };
  const staying = new Set(scheduled.filter(stays).map(({ id }) => id));
  return {
    cancel: scheduled.map(({ id }) => id).filter((id) => !staying.has(id)),
    schedule: planned.filter(({ id }) => !staying.has(id)),
  };
}
