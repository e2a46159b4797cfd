import type { NoticeData } from '../../../platform/notifications/notification-service';

export type NotificationRoute = { kind: 'workDetail'; workId: string } | { kind: 'today'; notice: string | null };

export const OTHER_LOCATION_NOTICE =
  'Questa notifica è di un’altra sede: per aprire l’intervento cambia sede dalla Home.';

const textOf = (value: unknown): string | null => (typeof value === 'string' && value.trim() ? value : null);

/** Where a tap leads, or null for a notification that isn't about works. A work is only opened at its own location. */
export function routeForNotification(data: NoticeData, currentLocationId: string | null): NotificationRoute | null {
  const locationId = textOf(data.locationId);
  if (locationId === null) return null;
  if (currentLocationId !== null && currentLocationId !== locationId) {
    return { kind: 'today', notice: OTHER_LOCATION_NOTICE };
  }
  const workId = textOf(data.workId);
  return workId === null ? { kind: 'today', notice: null } : { kind: 'workDetail', workId };
}
