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
import { forgetAllAccounts, hasJustSignedIn, useTillAccounts } from '../session/linked-accounts/till-accounts';
import { useTill } from '../../ui/navigation/till';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { forgetDevice, type DeviceToForget } from './forget-device';
import { GiveUpCheck } from './give-up-check';
import { isPrintHubDevice } from './print-hub-device';

export interface ExitDialogProps extends Pick<DeviceToForget, 'engineRunning'> {
  /** As the app last saw it; what counts in the end is what `cardTxInFlight` reads. */
  cardBusy: boolean;
  cardTxInFlight: (db: LocalDb) => boolean;
  /** How many receipts guests never get if the device forgets them. */
  unprintedDocuments: (db: LocalDb) => number;
  /** How many cards may have been charged, and no payment says so. */
  unrecordedCharges: (db: LocalDb) => number;
  visible: boolean;
  onDismiss: () => void;
  onForgotten: () => void;
  /** Drawn over its parent, for the lock page. */
  inline?: boolean;
}

/** What only this device knows. */
interface Losses {
  unsent: number;
  unprinted: number;
}

const NOTHING: Losses = { unsent: 0, unprinted: 0 };

/**
 * The last account leaves the device: everything on it goes. Whoever leaves has to know what is lost, and to show who they are
 * when anything is: a minute alone with a till is no right to its money.
 */
export function ExitDialog({ visible, onDismiss, onForgotten, inline, ...device }: ExitDialogProps) {
  const { engineRunning, cardTxInFlight, unprintedDocuments, unrecordedCharges } = device;
  const { db, engine } = useTill();
  const [wiping, run] = useOneAtATime();
  const [failed, setFailed] = useState(false);
  const lossesNow = (): Losses => ({
    unsent: unsentCount(db) + unrecordedCharges(db),
    unprinted: unprintedDocuments(db),
  });
  const [asked, setAsked] = useState({ visible: false, losses: NOTHING, isProving: false });
  if (asked.visible !== visible) setAsked({ visible, losses: visible ? lossesNow() : NOTHING, isProving: false });
  const { losses, isProving } = asked;
  const cardBusy = visible && (device.cardBusy || cardTxInFlight(db));
  const wipingReason = wiping ? 'Cancello i dati…' : null;

  // Whoever comes to a till that has locked itself must not find the question that somebody else left open.
  const { active, locked } = useTillAccounts();
  const isLeftOpen = visible && !inline && locked && !wiping;
  const withdraw = useEffectEvent(onDismiss);
  useEffect(() => {
    if (isLeftOpen) withdraw();
  }, [isLeftOpen]);

  const leave = () =>
    run(async () => {
      setFailed(false);
      const now = lossesNow();
      setAsked({ visible, losses: now, isProving: false });
      // More would be lost than they have read.
      if (now.unsent > losses.unsent || now.unprinted > losses.unprinted) return;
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

  const confirm = () => {
    const isKnown = !inline && active !== null && hasJustSignedIn(active.userId);
    if (isKnown || losses.unsent + losses.unprinted === 0) void leave();
    else setAsked({ ...asked, isProving: true });
  };

  return (
    <PosDialog
      visible={visible}
      inline={inline}
      // The keys of a PIN want the room of what has been read by now.
      icon={isProving ? undefined : { name: 'triangle-alert', tone: 'danger' }}
      title="Esci e cancella i dati?"
      text={isProving ? null : 'Tutti i dati su questo dispositivo verranno cancellati, anche quelli non inviati.'}
      onDismiss={wiping ? undefined : onDismiss}
      page={`${losses.unsent} ${losses.unprinted} ${isProving}`}
      actions={
        !cardBusy &&
        !isProving && (
          <PosButton label="Esci e cancella" color="error" disabledReason={wipingReason} onPress={confirm} />
        )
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
          {!isProving && (
            <>
              <Lost losses={losses} />
              {isPrintHubDevice(db) && (
                <PosText>
                  Questa cassa è l’hub di stampa: le altre casse non stamperanno finché l’hub non viene spostato.
                </PosText>
              )}
            </>
          )}
          {cardBusy && <PosText tone="danger">C’è un pagamento con carta in corso: attendi che finisca.</PosText>}
          {failed && <PosText tone="danger">Non sono riuscito a cancellare i dati. Riprova.</PosText>}
          {isProving && !cardBusy && <GiveUpCheck isLocked={inline === true} onRight={leave} onDismiss={onDismiss} />}
        </View>
      )}
    </PosDialog>
  );
}

const Lost = ({ losses: { unsent, unprinted } }: { losses: Losses }) => (
  <>
    {unsent > 0 && (
      <PosText tone="danger">
        {unsent === 1
          ? 'C’è 1 operazione non inviata: andrà persa.'
          : `Ci sono ${unsent} operazioni non inviate: andranno perse.`}
      </PosText>
    )}
    {unprinted > 0 && (
      <PosText tone="danger">
        {unprinted === 1
          ? 'C’è 1 scontrino non stampato: andrà perso.'
          : `Ci sono ${unprinted} scontrini non stampati: andranno persi.`}
      </PosText>
    )}
  </>
);

const styles = StyleSheet.create({ warnings: { gap: spacing.sm } });
