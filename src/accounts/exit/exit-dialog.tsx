import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { resetDeviceToken } from '../../api/device-token';
import { unregisterPushDevice } from '../../api/push-registration';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { unsentCount } from '../../sync/outbox/queue/outbox-queries';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { keychainStorage } from '../session/auth';
import { forgetAllAccounts, useTillAccounts } from '../session/linked-accounts/till-accounts';
import { useTill } from '../../ui/navigation/till';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { forgetDevice, type DeviceToForget } from './forget-device';
import { isPrintHubDevice } from './print-hub-device';

export interface ExitDialogProps extends Pick<DeviceToForget, 'engineRunning'> {
  /** As the app last saw it; what counts in the end is what `cardTxInFlight` reads. */
  cardBusy: boolean;
  cardTxInFlight: (db: LocalDb) => boolean;
  visible: boolean;
  onDismiss: () => void;
  onForgotten: () => void;
  /** Drawn over its parent, for the lock page. */
  inline?: boolean;
}

/** The last account leaves the device: everything on it goes, and whoever leaves has to know what is lost. */
export function ExitDialog({ visible, onDismiss, onForgotten, inline, ...device }: ExitDialogProps) {
  const { engineRunning, cardTxInFlight } = device;
  const { db, engine } = useTill();
  const [wiping, run] = useOneAtATime();
  const [failed, setFailed] = useState(false);
  const [asked, setAsked] = useState({ visible: false, unsent: 0 });
  if (asked.visible !== visible) setAsked({ visible, unsent: visible ? unsentCount(db) : 0 });
  const cardBusy = visible && (device.cardBusy || cardTxInFlight(db));
  const wipingReason = wiping ? 'Cancello i dati…' : null;

  // Whoever comes to a till that has locked itself must not find the question that somebody else left open.
  const { locked } = useTillAccounts();
  const isLeftOpen = visible && !inline && locked && !wiping;
  const withdraw = useEffectEvent(onDismiss);
  useEffect(() => {
    if (isLeftOpen) withdraw();
  }, [isLeftOpen]);

  const leave = () =>
    run(async () => {
      setFailed(false);
      const unsent = unsentCount(db);
      // More would be lost than they have read.
      if (unsent > asked.unsent) return setAsked({ visible, unsent });
      await unregisterPushDevice();
      try {
        const outcome = await forgetDevice({
          db,
          engine,
          engineRunning,
          cardBusy: () => cardTxInFlight(db),
          forgetAccounts: forgetAllAccounts,
          resetToken: resetDeviceToken,
        });
        if (outcome !== 'done') return;
        await keychainStorage.settled();
        onForgotten();
      } catch (error) {
        log.error('uscita: dati non cancellati', error);
        setFailed(true);
      }
    });

  return (
    <PosDialog
      visible={visible}
      inline={inline}
      icon={{ name: 'triangle-alert', tone: 'danger' }}
      title="Esci e cancella i dati?"
      text="Tutti i dati su questo dispositivo verranno cancellati, anche quelli non inviati."
      onDismiss={wiping ? undefined : onDismiss}
      page={String(asked.unsent)}
      actions={
        !cardBusy && <PosButton label="Esci e cancella" color="error" disabledReason={wipingReason} onPress={leave} />
      }
      cancel={
        <PosButton
          label="Annulla"
          variant="outlined"
          color="neutral"
          disabledReason={wipingReason}
          onPress={onDismiss}
        />
      }
    >
      {visible && (
        <View style={styles.warnings}>
          <Unsent count={asked.unsent} />
          {isPrintHubDevice(db) && (
            <PosText>
              Questa cassa è l’hub di stampa: le altre casse non stamperanno finché l’hub non viene spostato.
            </PosText>
          )}
          {cardBusy && <PosText tone="danger">C’è un pagamento con carta in corso: attendi che finisca.</PosText>}
          {failed && <PosText tone="danger">Non sono riuscito a cancellare i dati. Riprova.</PosText>}
        </View>
      )}
    </PosDialog>
  );
}

function Unsent({ count }: { count: number }) {
  if (count === 0) return null;
  return (
    <PosText tone="danger">
      {count === 1
        ? 'C’è 1 operazione non inviata: andrà persa.'
        : `Ci sono ${count} operazioni non inviate: andranno perse.`}
    </PosText>
  );
}

const styles = StyleSheet.create({ warnings: { gap: spacing.sm } });
