import { useLayoutEffect } from 'react';
import { StyleSheet } from 'react-native';
import { joined } from '../../domain/joined';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { clockTime } from '../../domain/time/clock-time';
import type { WorkOrder } from '../../store/orders/work-order';
import { Screen } from '../../ui/kit/surfaces/screen';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { hasRoute, useShell } from '../../ui/navigation/shell';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { useStored } from '../../ui/use-stored';
import { OrderReceiptsCard } from '../receipts/order-receipts-card';
import { useOrderReceipts } from '../receipts/use-order-receipts';
import { useReopenFlow } from '../reopen/use-reopen-flow';
import { summaryActions, SUMMARY_BADGES, summaryPaymentText, SUMMARY_TOTAL_LABELS } from './finished-order';
import { LinesCard } from './lines-card';
import { readSummary, type OrderSummary } from './read-summary';
import { CustomerCard, ReopenCard } from './summary-cards';
import { SummaryPage } from './summary-page';

/** An order that is over, to be read and to be made again. */
export function OrderSummaryScreen({ orderId }: { orderId: string }) {
  const summary = useStored((db) => readSummary(db, orderId), [orderId]);
  if (summary) return <Summary {...summary} />;
  return (
    <Screen belowBar>
      <PosText tone="muted" style={styles.gone}>
        Questo ordine non è più su questa cassa.
      </PosText>
    </Screen>
  );
}

function Summary({ order, status, money, title, lines, totalCents, mayReopen }: OrderSummary) {
  const navigation = usePosNavigation();
  const openCustomer = useOpenCustomer();
  const reopen = useReopenFlow();
  const actions = summaryActions(money, mayReopen);
  const receipts = useOrderReceipts(order.id, actions.receipts);
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);

  const { customerId, customerName } = order;
  const hasCustomerPage = hasRoute(useShell(), 'Customer');
  const { rows, error } = receipts;
  const methods = rows?.map(({ method }) => method) ?? null;
  return (
    <>
      <SummaryPage
        badge={SUMMARY_BADGES[status]}
        subtitle={summarySubtitle(order)}
        main={
          <LinesCard
            lines={lines}
            totalLabel={SUMMARY_TOTAL_LABELS[money]}
            totalAmount={formatEuro(totalCents)}
            paymentText={summaryPaymentText({ status: money, methods, failed: error !== null && rows === null })}
          />
        }
        aside={
          <>
            {customerName && (
              <CustomerCard
                name={customerName}
                onOpen={customerId && hasCustomerPage ? () => openCustomer(customerId) : undefined}
              />
            )}
            {actions.receipts && <OrderReceiptsCard receipts={receipts} />}
            {actions.reopen && <ReopenCard onReopen={() => reopen.start(order.id)} notice={reopen.notice} />}
          </>
        }
      />
      {reopen.dialogs}
    </>
  );
}

function summarySubtitle({ displayNumber, createdAt }: WorkOrder): string {
  const openedAt = clockTime(createdAt);
  return joined(
    ' · ',
    displayNumber && displayNumberLabel(displayNumber),
    openedAt && `aperto ${openedAt}`,
    'sola lettura',
  );
}

const styles = StyleSheet.create({ gone: { padding: spacing.lg } });
