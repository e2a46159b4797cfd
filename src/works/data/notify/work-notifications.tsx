import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { registerPushOnSignIn } from '../../../api/push-registration';
import { showNotificationsInForeground } from '../../../platform/notifications/notifications';
import { readKnownLocations } from '../../../store/settings/session-identity';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { useTill } from '../../../ui/navigation/till';
import { mayUseWorks } from '../on-device/may-use-works';
import { askOnFirstVisit } from './ask-on-first-visit';
import { elsewhereText } from './notification-route';
import { followNotificationTaps } from './notification-taps';

/** Where somebody is at work. */
export interface Workplace {
  locationId: string;
  /** Takes them to another location; a till stays where it is. */
  goTo?: (location: { id: string; name: string }) => void;
}

interface WorkNotificationsProps {
  signedIn: boolean;
  place: Workplace | null;
}

/** Everything about notifications of works; draws only what a tap has to explain. */
export function WorkNotifications({ signedIn, place }: WorkNotificationsProps) {
  const { db } = useTill();
  const userId = useTillAccounts().active?.userId ?? null;
  const [elsewhere, setElsewhere] = useState<{ locationId: string; goOn: () => void } | null>(null);
  const [hasAsked, setAsked] = useState(false);
  const here = useRef<string | null>(null);
  useLayoutEffect(() => {
    here.current = place?.locationId ?? null;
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
      onElsewhere: (locationId, goOn) => setElsewhere({ locationId, goOn }),
    });
  }, [db, signedIn]);

  const location = elsewhere && readKnownLocations(db).find(({ id }) => id === elsewhere.locationId);
  const goTo = location && place?.goTo;
  const close = () => setElsewhere(null);
  return (
    <PosDialog
      visible={elsewhere !== null}
      title="Notifica di un’altra sede"
      text={elsewhereText(location?.name, Boolean(goTo))}
      onDismiss={close}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />}
      actions={
        goTo && (
          <PosButton
            label={`Vai a ${location.name}`}
            onPress={() => {
              close();
              goTo(location);
              elsewhere?.goOn();
            }}
          />
        )
      }
    />
  );
}
