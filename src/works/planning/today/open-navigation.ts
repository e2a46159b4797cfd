import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { openLink } from '../../../platform/open-link';
import { navigationUrl, type MapStop } from './map-stops';

/** Hands the way to a stop to the device's maps. */
export function openNavigation(stop: MapStop): void {
  const url = navigationUrl(stop);
  if (!url) return;
  openLink(url).catch((error) => log.warn('percorso: app di mappe non aperta', { message: messageOf(error) }));
}
