import { StyleSheet, View } from 'react-native';
import type { ReceiptVoidState } from '../../domain/documents/receipt-void';
import { clockTime } from '../../domain/time/clock-time';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../ui/kit/theme';
import { CHECK_GIFT_CARD, type OrderReceiptRow } from './order-receipts';
import type { OrderReceipts } from './use-order-receipts';

export function VoidReceiptDialog({ receipts }: { receipts: OrderReceipts }) {
  const { asking, busy, error, ask, confirm, stateOf } = receipts;
  const state = asking && stateOf(asking);
  const blockedReason = state?.kind === 'blocked' ? state.reason : state && DONE_ELSEWHERE[state.kind];
  const close = () => ask(null);
  return (
    <PosDialog
      visible={asking !== null}
      title="Annullare lo scontrino?"
      problem={error}
      onDismiss={close}
      actions={
        <PosButton
          label="Annulla lo scontrino"
          color="error"
          leadingIcon="receipt"
          disabledReason={busy ? 'Invio in corso…' : blockedReason}
          onPress={() => asking && void confirm(asking)}
        />
      }
      cancel={<PosButton label="Lascialo" variant="outlined" color="neutral" onPress={close} />}
    >
      <Stack gap="md">
        {asking && <Receipt row={asking} />}
        <PosText>
          La cassa fiscale stampa il documento di annullo. Non si può ritirare: per incassare di nuovo serve un nuovo
          scontrino.
        </PosText>
        {asking?.paidByCard && (
          <PosText weight="medium">La carta resta addebitata finché non ridai i soldi dal terminale.</PosText>
        )}
        {asking?.paidByGiftCard && <PosText weight="medium">{CHECK_GIFT_CARD}</PosText>}
      </Stack>
    </PosDialog>
  );
}

/** Somebody else may be quicker than whoever is being asked. */
const DONE_ELSEWHERE: Partial<Record<ReceiptVoidState['kind'], string>> = {
  requested: 'L’annullo è già in corso.',
  voided: 'Lo scontrino è già annullato.',
};

function Receipt({ row: { method, at, number, amountCents } }: { row: OrderReceiptRow }) {
  return (
    <View style={styles.receipt}>
      <View style={styles.texts}>
        <PosText weight="medium">{`${method} · ${clockTime(at)}`}</PosText>
        <PosText tone="muted">{number === null ? 'Scontrino' : `Scontrino n. ${number}`}</PosText>
      </View>
      <PosText variant="display" weight="bold" style={styles.amount}>
        {formatEuro(amountCents)}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  receipt: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: shape.tile,
    backgroundColor: colors.surfaceSoft,
  },
  texts: { flexGrow: 1 },
  amount: { fontVariant: ['tabular-nums'] },
});
