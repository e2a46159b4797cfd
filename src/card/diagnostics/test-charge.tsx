import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { log } from '../../platform/log';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import type { CardStage } from '../card-payment-outcome';
import { payWithCard } from '../terminal/pay-with-card';
import { CARD_TX_PROGRESS } from './card-tx-texts';
import { testChargeQuestion, testOutcomeText } from './terminal-texts';

const AMOUNTS_CENTS = [100, 500, 1000];

interface TestChargeProps {
  offReason: string | null;
  onCharge: (charge: () => Promise<void>) => void;
}

/** A small charge of a real card, for no order. */
export function TestCharge({ offReason, onCharge }: TestChargeProps) {
  const { db } = useTill();
  const [askedCents, setAskedCents] = useState<number | null>(null);
  const [running, setRunning] = useState<{ progress: CardStage; stop(): void } | null>(null);
  const [note, setNote] = useState<string | null>(null);
  const forget = () => setAskedCents(null);

  const charge = async (amountCents: number) => {
    const waiting = new AbortController();
    const show = (progress: CardStage) => setRunning({ progress, stop: () => waiting.abort() });
    setNote(null);
    show('preparing');
    try {
      const { signal } = waiting;
      setNote(testOutcomeText(await payWithCard(db, { orderId: null, amountCents, onState: show, signal })));
    } catch (error) {
      log.error('diagnostica carta: prova fallita', error);
      setNote('la prova si è interrotta per un difetto dell’app: guarda lo scontrino del terminale.');
    } finally {
      setRunning(null);
    }
  };
  const confirm = () => {
    forget();
    if (askedCents !== null) onCharge(() => charge(askedCents));
  };

  return (
    <>
      <Panel style={styles.panel}>
        <PosText variant="title" weight="medium">
          Prova una transazione
        </PosText>
        <PosText variant="caption" tone="muted">
          Serve una carta vera e addebita davvero. Lo storno si fa dal terminale.
        </PosText>
        <View style={styles.amounts}>
          {AMOUNTS_CENTS.map((cents) => (
            <Tile
              key={cents}
              disabledReason={offReason}
              reasonHidden
              onPress={() => setAskedCents(cents)}
              style={styles.amount}
            >
              <PosText weight="medium" tone={offReason === null ? 'default' : 'muted'}>
                {formatCents(cents)}
              </PosText>
            </Tile>
          ))}
        </View>
        {offReason !== null && !running && (
          <PosText variant="caption" tone="muted">
            {offReason}
          </PosText>
        )}
        {running && (
          <>
            <PosText weight="medium">{CARD_TX_PROGRESS[running.progress]}</PosText>
            {running.progress === 'awaiting_result' && (
              <PosText variant="caption" tone="danger">
                il terminale ha già la transazione in mano: annullando, l’esito resterà da chiarire.
              </PosText>
            )}
            <PosButton label="Annulla" color="error" onPress={running.stop} />
          </>
        )}
        {note !== null && <PosText tone="muted">{note}</PosText>}
      </Panel>
      <PosDialog
        visible={askedCents !== null}
        title="Denaro vero"
        text={askedCents === null ? null : testChargeQuestion(askedCents)}
        onDismiss={forget}
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={forget} />}
        actions={<PosButton label={`Addebita ${formatCents(askedCents ?? 0)}`} color="error" onPress={confirm} />}
      />
    </>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.sm },
  amounts: { flexDirection: 'row', gap: spacing.sm },
  amount: { flex: 1 },
});
