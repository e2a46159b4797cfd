import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { registerPushOnSignIn } from '../../../api/push-registration';
import { showNotificationsInForeground } from '../../../platform/notifications/notifications';
import type { LocalDb } from '../../../store/local-db';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { mayUseWorks } from '../on-device/may-use-works';
import { askOnFirstVisit } from './ask-on-first-visit';
import { followNotificationTaps } from './notification-taps';

interface WorkNotificationsProps {
  db: LocalDb;
  signedIn: boolean;
  /** Where the till is open. */
  locationId: string | null;
}

/** Everything about notifications of works; draws only what a tap has to explain. */
export function WorkNotifications({ db, signedIn, locationId }: WorkNotificationsProps) {
  const userId = useTillAccounts().active?.userId ?? null;
  const [notice, setNotice] = useState<string | null>(null);
  const [hasAsked, setAsked] = useState(false);
  const here = useRef(locationId);
  useLayoutEffect(() => {
    here.current = locationId;
  });

  useEffect(() => void showNotificationsInForeground(), []);
  useEffect(() => {
    if (signedIn && userId !== null) void registerPushOnSignIn();
  }, [signedIn, userId]);
  useEffect(() => {
    if (signedIn && !hasAsked) return askOnFirstVisit(() => setAsked(true));
  }, [signedIn, hasAsked]);
  useEffect(() => {
    if (!signedIn) return;
    return followNotificationTaps({
      mayOpenWorks: () => here.current === null || mayUseWorks(db, here.current),
      locationId: () => here.current,
      onNotice: setNotice,
    });
  }, [db, signedIn]);

  const close = () => setNotice(null);
  return (
    <PosDialog
      visible={notice !== null}
      title="Notifica di un’altra sede"
      text={notice}
      onDismiss={close}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />}
    />
  );
}
