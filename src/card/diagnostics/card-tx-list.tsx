/*
 * Lists charges in the order given, each with its time, state and amount, then how it ended and,
 * where there is something to say, who told so. An empty list gets an explanation instead.
 */
import { View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { PosText } from '../../ui/kit/text/pos-text';
import type { CardTx } from '../ledger/card-tx';
import { cardTxStateText, outcomeText, resolutionText } from './card-tx-texts';

export function CardTxList({ txs }: { txs: readonly CardTx[] }) {
  if (txs.length === 0) {
    return (
      <PosText tone="muted">
        Nessuna transazione con carta su questa cassa: qui compaiono man mano che si incassa.
      </PosText>
    );
  }
  return txs.map((tx) => {
    // A start that can't be shown as a clock time appears as it was stored, so the row never lacks
    // its time.
    const time = clockTime(tx.startedAt) || tx.startedAt;
    // Null when nobody's word is needed, which leaves the third line out.
    const resolution = resolutionText(tx);
    return (
      <View key={tx.id}>
        <PosText weight="medium" tone={tx.state === 'unknown' ? 'danger' : 'default'}>
          {`${time} ${cardTxStateText(tx)} ${formatCents(tx.amountCents)}`}
        </PosText>
        <PosText variant="caption" tone="muted">
          {outcomeText(tx)}
        </PosText>
        {resolution !== null && (
          <PosText variant="caption" tone="muted">
            {resolution}
          </PosText>
        )}
      </View>
    );
  });
}
