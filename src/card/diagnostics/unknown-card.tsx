import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { joined } from '../../domain/joined';
import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import type { CardTx } from '../ledger/card-tx';
import type { CardAnswer } from './settle-unknown-card';
import { unknownReasonText } from './unknown-card-texts';

interface UnknownCardProps {
  tx: CardTx;
  /** Null for a trial, which charges nobody. */
  guest: string | null;
  onAskTerminal: () => void;
  onAnswer: (answer: CardAnswer) => void;
  /** What runs on the terminal at this moment. */
  busyReason: string | null;
  /** What came of the last question or answer about this charge. */
  note: string | null;
  /** Why there is no terminal to ask. */
  askDisabledReason?: string | null;
}

const CONFIRM: Record<CardAnswer, { title: string; were: string }> = {
  approved: { title: 'Il pagamento è passato', were: 'sono stati addebitati al cliente' },
  declined: { title: 'Il pagamento non è passato', were: 'NON sono stati addebitati al cliente' },
};

/** A charge that nobody is sure of, and the two ways to settle it: the terminal's memory or its paper. */
export function UnknownCard({
  tx,
  guest,
  onAskTerminal,
  onAnswer,
  busyReason,
  note,
  askDisabledReason,
}: UnknownCardProps) {
  const [answer, setAnswer] = useState<CardAnswer | null>(null);
  const amount = formatCents(tx.amountCents);
  const time = clockTime(tx.startedAt) || tx.startedAt;
  const forget = () => setAnswer(null);
  const confirm = () => {
    forget();
    if (answer) onAnswer(answer);
  };
  return (
    <Panel style={styles.panel}>
      <PosText variant="title" weight="bold" tone="danger">
        Transazione da chiarire
      </PosText>
      <PosText variant="title" weight="medium">
        {joined(' · ', amount, guest, time)}
      </PosText>
      <PosText tone="muted">{unknownReasonText(tx.unknownReason)}</PosText>
      <PosText>Guarda lo scontrino del terminale: il pagamento è andato a buon fine?</PosText>
      <PosText variant="caption" tone="muted">
        {tx.paymentId === null
          ? 'finché non si sa, questo incasso non viene registrato da nessuna parte.'
          : 'l’incasso è già registrato: se la carta non è passata, battilo sul terminale.'}
      </PosText>
      {note !== null && (
        <PosText variant="caption" tone="muted">
          {note}
        </PosText>
      )}
      <PosButton label="Chiedi al terminale" onPress={onAskTerminal} disabledReason={busyReason ?? askDisabledReason} />
      <Row>
        <PosButton
          label="Sì, è andato a buon fine"
          onPress={() => setAnswer('approved')}
          disabledReason={busyReason}
          style={styles.answer}
        />
        <PosButton
          label="No, non è passato"
          color="neutral"
          variant="outlined"
          onPress={() => setAnswer('declined')}
          disabledReason={busyReason}
          style={styles.answer}
        />
      </Row>
      <PosDialog
        visible={answer !== null}
        title={answer ? CONFIRM[answer].title : ''}
        text={answer && `Stai dichiarando che ${amount} delle ${time} ${CONFIRM[answer].were}.`}
        onDismiss={forget}
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={forget} />}
        actions={<PosButton label="Confermo" onPress={confirm} />}
      >
        <PosText variant="caption" tone="muted">
          Questa risposta chiude la transazione e non si può cambiare. Se non hai lo scontrino del terminale sotto gli
          occhi, lascia la riga com’è.
        </PosText>
      </PosDialog>
    </Panel>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.sm, borderWidth: stroke.thick, borderColor: colors.danger },
  answer: { flex: 1 },
});
