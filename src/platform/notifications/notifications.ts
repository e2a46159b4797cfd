import { notificationService } from './index';
import type { LocalNotice, NoticeData, NotificationService, ScheduledNotice } from './notification-service';

/** Notices help the work and never hold it up: where the service is missing or fails, the fallback is the answer. */
async function attempt<Answer>(
  fallback: Answer,
  ask: (service: NotificationService) => Promise<Answer> | Answer,
): Promise<Answer> {
  try {
    return notificationService ? await ask(notificationService) : fallback;
  } catch {
    return fallback;
  }
}

export const notificationPermissionGranted = (): Promise<boolean> =>
  attempt(false, (service) => service.permissionGranted());

/** Asks the user, unless the permission is there already. */
export const requestNotificationPermission = (): Promise<boolean> =>
  attempt(false, async (service) => (await service.permissionGranted()) || service.askPermission());

export const showNotificationsInForeground = (): Promise<void> =>
  attempt(undefined, (service) => service.showInForeground());

export const lastTappedNotification = (): Promise<NoticeData | null> =>
  attempt(null, (service) => service.lastTapped());

export const scheduleLocal = (notice: LocalNotice): Promise<string | null> =>
  attempt<string | null>(null, (service) => service.schedule(notice));

export const cancelScheduled = (id: string): Promise<void> => attempt(undefined, (service) => service.cancel(id));

export const listScheduled = (): Promise<ScheduledNotice[]> => attempt([], (service) => service.listScheduled());

export const dismissShown = (): Promise<void> => attempt(undefined, (service) => service.dismissShown());

export const pushToken = (projectId: string): Promise<string | null> =>
  attempt(null, (service) => service.pushToken(projectId));

/** Answers how to stop listening. */
export function onNotificationTapped(handler: (data: NoticeData) => void): () => void {
  try {
    return notificationService?.onTapped(handler) ?? (() => {});
  } catch {
    return () => {};
  }
}
