import { log } from '../../../platform/log';
import type { NoticeData } from '../../../platform/notifications/notification-service';
import { lastTappedNotification, onNotificationTapped } from '../../../platform/notifications/notifications';
import { posNavigationRef } from '../../../ui/navigation/pos-navigation-ref';
import { routeForNotification } from './notification-route';

const CHECK_EVERY_MS = 250;
const MOST_CHECKS = 40;

/** The tap that started the app counts once, whoever signs in and out afterwards. */
let isLaunchTapTaken = false;

interface TapPlace {
  /** The notification may be for a colleague who used the device before. */
  mayOpenWorks: () => boolean;
  locationId: () => string | null;
  /** The tap goes on once somebody works there, if they say so. */
  onElsewhere: (locationId: string, goOn: () => void) => void;
}

/** Takes whoever taps a notification to what it is about, until the returned function is called. */
export function followNotificationTaps(place: TapPlace): () => void {
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Takes the step as soon as it can be taken. Another one takes its place. */
  function once(isTime: () => boolean, step: () => void): void {
    clearTimeout(timer);
    let checks = 0;
    function check(): void {
      checks += 1;
      if (posNavigationRef.isReady() && isTime()) step();
      else if (checks < MOST_CHECKS) timer = setTimeout(check, CHECK_EVERY_MS);
    }
    check();
  }

  function follow(data: NoticeData, isThere = () => true): void {
    if (isStopped) return;
    once(isThere, () => {
      const elsewhere = open(data, place);
      if (elsewhere === null) return;
      const goOn = () => follow(data, () => place.locationId() === elsewhere);
      // A page with something unsaved asks first, and may stay.
      once(isWorkInFront, () => place.onElsewhere(elsewhere, goOn));
    });
  }

  const stopListening = onNotificationTapped((data) => follow(data));
  if (!isLaunchTapTaken) {
    isLaunchTapTaken = true;
    void lastTappedNotification().then((data) => data && follow(data));
  }
  return () => {
    isStopped = true;
    stopListening();
    clearTimeout(timer);
  };
}

const isWorkInFront = () => posNavigationRef.getCurrentRoute()?.name === 'Work';

/**
 * Where the till stands is only known now: when the tap started the app, its location was still to be chosen. Answers
 * the location that the notification belongs to if that is another one.
 */
function open(data: NoticeData, { mayOpenWorks, locationId }: TapPlace): string | null {
  const route = routeForNotification(data, locationId());
  if (!route || !mayOpenWorks()) return null;
  try {
    if (route.kind === 'workDetail') posNavigationRef.navigate('WorkDetail', { workId: route.workId });
    else posNavigationRef.navigate('Work');
    return route.kind === 'elsewhere' ? route.locationId : null;
  } catch (error) {
    log.warn('notifiche: tocco non portato a destinazione', error);
    return null;
  }
}
