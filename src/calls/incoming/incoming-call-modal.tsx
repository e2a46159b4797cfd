import { useEffect } from 'react';
import { useTillAccounts } from '../../accounts/session/linked-accounts/till-accounts';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import type { RungCall } from '../link/call-at-hand';
import { useCallAtHand } from '../link/call-provider';
import { CallActions } from './call-actions';

const TITLES: Record<RungCall['is'], string> = {
  ringing: 'Chiamata in arrivo',
  answered: 'Chiamata in corso',
  ended: 'Chiamata terminata',
  missed: 'Chiamata persa',
};

/** Comes up over whatever is on screen when the phone rings. */
export function IncomingCallModal() {
  const { locked } = useTillAccounts();
  const { call, show } = useCallAtHand();
  const isGone = locked && call?.is === 'missed';
  useEffect(() => {
    if (isGone) show('closed');
  }, [isGone, show]);
  if (!call) return null;
  const { caller, is, shown } = call;
  const close = () => show('closed');
  const minimise = () => show('waiting');

  return (
    <PosDialog
      // It would stay over the lock page, where anybody could open an order.
      visible={shown === 'open' && !locked}
      title={TITLES[is]}
      icon={{ name: 'phone-incoming', tone: 'primary' }}
      page={`${caller.number} ${is}`}
      onDismiss={is === 'missed' ? close : minimise}
      cancel={<PosButton label="Ignora" variant="outlined" color="neutral" onPress={close} />}
    >
      <CallActions
        phoneNumber={caller.number}
        callerName={caller.name}
        onNavigated={close}
        onAttend={is === 'missed' ? undefined : minimise}
      />
    </PosDialog>
  );
}
