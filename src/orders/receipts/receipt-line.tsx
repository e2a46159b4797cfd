import { StyleSheet, View, type ViewStyle } from 'react-native';
import { isPrintedHere, type ReceiptVoidState } from '../../domain/documents/receipt-void';
import { clockTime } from '../../domain/time/clock-time';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { Pill } from '../../ui/pages/pill';
import { CHECK_GIFT_CARD, type OrderReceiptRow } from './order-receipts';

function receiptText(row: OrderReceiptRow): string {
  if (!isPrintedHere(row)) return 'Nessuno scontrino in sede';
  return row.number === null ? 'Scontrino' : `Scontrino n. ${row.number}`;
}

interface ReceiptLineProps {
  row: OrderReceiptRow;
  state: ReceiptVoidState;
  isLast: boolean;
  /** Keeps taps off while it has just come. */
  shield: ViewStyle | undefined;
  onVoid: () => void;
}

export function ReceiptLine({ row, state, isLast, shield, onVoid }: ReceiptLineProps) {
  const isVoided = state.kind === 'voided';
  return (
    <View style={[styles.line, !isLast && styles.divided, shield]}>
      <View style={styles.texts}>
        <PosText>{`${clockTime(row.at)} · ${row.method}`}</PosText>
        <PosText variant="caption" tone="muted">
          {receiptText(row)}
        </PosText>
        {row.paidByGiftCard && (isVoided || state.kind === 'requested') && (
          <PosText variant="caption" tone="warning">
            {CHECK_GIFT_CARD}
          </PosText>
        )}
      </View>
      <PosText weight="medium" tone={isVoided ? 'muted' : 'default'} style={[styles.amount, isVoided && styles.struck]}>
        {formatEuro(row.amountCents)}
      </PosText>
      <VoidControl state={state} onVoid={onVoid} />
    </View>
  );
}

function VoidControl({ state, onVoid }: Pick<ReceiptLineProps, 'onVoid' | 'state'>) {
  if (state.kind === 'none') return null;
  if (state.kind === 'voided') return <Pill label="Annullato" tone="danger" />;
  if (state.kind === 'requested') return <Pill label="Annullo in corso" tone="primary" />;
  const reason = state.kind === 'blocked' ? state.reason : undefined;
  return <PosButton label="Storna" variant="outlined" color="neutral" disabledReason={reason} onPress={onVoid} />;
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm, paddingVertical: spacing.xs },
  divided: { borderBottomWidth: stroke.thin, borderBottomColor: colors.hairlineSoft },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 120 },
  amount: { fontVariant: ['tabular-nums'] },
  struck: { textDecorationLine: 'line-through' },
});
