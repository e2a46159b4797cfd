import type { NoticeData } from '../../../platform/notifications/notification-service';

type NotificationRoute =
  | { kind: 'workDetail'; workId: string }
  | { kind: 'today' }
  | { kind: 'elsewhere'; locationId: string };

const textOf = (value: unknown): string | null => (typeof value === 'string' && value.trim() ? value : null);

/** Where a tap leads, or null for a notification that isn't about works. A work is only opened at its own location. */
export function routeForNotification(data: NoticeData, currentLocationId: string | null): NotificationRoute | null {
  const locationId = textOf(data.locationId);
  if (locationId === null) return null;
  if (currentLocationId !== null && currentLocationId !== locationId) {
    return { kind: 'elsewhere', locationId };
  }
  const workId = textOf(data.workId);
  return workId === null ? { kind: 'today' } : { kind: 'workDetail', workId };
}

/** What a tap on a notification of another location has to explain. */
export function elsewhereText(name: string | undefined, isLedThere: boolean): string {
  const where = name ? `della sede ${name}` : 'di un’altra sede';
  return `Questa notifica è ${where}${isLedThere ? '.' : ': per aprire l’intervento cambia sede dalla Home.'}`;
}
