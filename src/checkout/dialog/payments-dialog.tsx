import { StyleSheet, View } from 'react-native';
import { joined } from '../../domain/joined';
import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { paymentWindowEntries, type PaymentWindowEntry } from '../../orders/payment-texts';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { moneyOf, remainingCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory } from '../../store/payments/payment-history';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../ui/kit/theme';
import { useStored } from '../../ui/use-stored';
import { OrderTroubles } from '../order-troubles';
import { wayOut } from './stage';

interface PaymentsDialogProps {
  visible: boolean;
  onDismiss: () => void;
  orderId: string;
}

/** What was paid on an order, and what is left. */
export function PaymentsDialog({ visible, onDismiss, orderId }: PaymentsDialogProps) {
  const number = useStored((db) => visible && readOrder(db, orderId)?.displayNumber, [visible, orderId]);
  return (
    <PosDialog
      visible={visible}
      title={number ? `Pagamenti · ${displayNumberLabel(number)}` : 'Pagamenti'}
      onDismiss={onDismiss}
      cancel={wayOut('Chiudi', onDismiss)}
    >
      {visible && <Payments orderId={orderId} />}
    </PosDialog>
  );
}

function readPayments(db: LocalDb, orderId: string) {
  const names = new Map(readItems(db, orderId).map(({ id, name }) => [id, name]));
  const { totalCents } = orderTotals(db, orderId);
  const { collectedCents, settledCents } = moneyOf(db, orderId);
  return {
    payments: paymentWindowEntries(orderPaymentHistory(db, orderId), names),
    totalCents,
    collectedCents,
    laterCents: settledCents - collectedCents,
    remainingCents: remainingCentsOf(db, orderId, totalCents),
  };
}

function Payments({ orderId }: { orderId: string }) {
  const { payments, totalCents, collectedCents, laterCents, remainingCents } = useStored(
    (db) => readPayments(db, orderId),
    [orderId],
  );
  return (
    <Stack gap="md">
      <Row>
        <Sum label="Totale" cents={totalCents} />
        <Sum label="Pagato" cents={collectedCents} />
        {laterCents > 0 && <Sum label="Fattura a seguire" cents={laterCents} />}
        <Sum label="Resta" cents={remainingCents} />
      </Row>
      <OrderTroubles orderId={orderId} />
      <View>
        {payments.length === 0 && <PosText tone="muted">Nessun pagamento.</PosText>}
        {payments.map((payment, place) => (
          <Payment key={payment.id} payment={payment} isFirst={place === 0} />
        ))}
      </View>
    </Stack>
  );
}

const Sum = ({ label, cents }: { label: string; cents: number }) => (
  <View style={styles.sum}>
    <PosText variant="caption" tone="muted">
      {label}
    </PosText>
    <PosText weight="bold">{formatCents(cents)}</PosText>
  </View>
);

const Payment = ({ payment, isFirst }: { payment: PaymentWindowEntry; isFirst: boolean }) => (
  <View style={[styles.payment, !isFirst && styles.divided]}>
    <PosText tone="muted">{clockTime(payment.at)}</PosText>
    <View style={styles.what}>
      <PosText weight="medium">{payment.what}</PosText>
      <PosText variant="caption" tone="muted">
        {joined(' · ', payment.methodLabel, payment.documentLabel)}
        {payment.queued && <PosText variant="caption" tone="primary">{` · in coda, non ancora inviato`}</PosText>}
      </PosText>
    </View>
    <PosText weight="medium">{formatCents(payment.amountCents)}</PosText>
  </View>
);

const styles = StyleSheet.create({
  sum: { flex: 1, padding: spacing.sm, borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
  payment: { flexDirection: 'row', gap: spacing.md, paddingVertical: spacing.sm },
  divided: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  what: { flex: 1 },
});
