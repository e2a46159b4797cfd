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
  onNotice: (notice: string) => void;
}

/** Takes whoever taps a notification to what it is about, until the returned function is called. */
export function followNotificationTaps(place: TapPlace): () => void {
  let isStopped = false;
  let dropLastTap = () => {};

  function follow(data: NoticeData): void {
    if (isStopped) return;
    dropLastTap();
    dropLastTap = onceNavigationStands(() => open(data, place));
  }

  const stopListening = onNotificationTapped(follow);
  if (!isLaunchTapTaken) {
    isLaunchTapTaken = true;
    void lastTappedNotification().then((data) => data && follow(data));
  }
  return () => {
    isStopped = true;
    stopListening();
    dropLastTap();
  };
}

/** Answers how to give it up. */
function onceNavigationStands(step: () => void): () => void {
  let checks = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  function check(): void {
    checks += 1;
    if (posNavigationRef.isReady()) step();
    else if (checks < MOST_CHECKS) timer = setTimeout(check, CHECK_EVERY_MS);
  }
  check();
  return () => clearTimeout(timer);
}

/** Where the till stands is only known now: when the tap started the app, its location was still to be chosen. */
function open(data: NoticeData, { mayOpenWorks, locationId, onNotice }: TapPlace): void {
  const route = routeForNotification(data, locationId());
  if (!route || !mayOpenWorks()) return;
  try {
    if (route.kind === 'workDetail') return posNavigationRef.navigate('WorkDetail', { workId: route.workId });
    posNavigationRef.navigate('Work');
    if (route.notice) onNotice(route.notice);
  } catch (error) {
    log.warn('notifiche: tocco non portato a destinazione', error);
  }
}
