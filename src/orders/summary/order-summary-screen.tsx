import { useLayoutEffect } from 'react';
import { StyleSheet } from 'react-native';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { clockTime } from '../../domain/time/clock-time';
import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder, resolveOrderId, type WorkOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { hasPermission } from '../../store/permissions/active-permissions';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { Screen } from '../../ui/kit/surfaces/screen';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useOpenCustomer } from '../../ui/navigation/open-customer';
import { hasRoute, useShell } from '../../ui/navigation/shell';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { useCatalogVersion } from '../../ui/use-catalog-version';
import { OrderReceiptsCard } from '../receipts/order-receipts-card';
import { useOrderReceipts } from '../receipts/use-order-receipts';
import { useReopenFlow } from '../reopen/use-reopen-flow';
import { whereOf } from '../where-of';
import {
  isFinishedStatus,
  moneyStatusOf,
  summaryActions,
  SUMMARY_BADGES,
  summaryPaymentText,
  SUMMARY_TOTAL_LABELS,
} from './finished-order';
import { LinesCard } from './lines-card';
import { orderSummaryLines } from './order-summary-lines';
import { CustomerCard, ReopenCard } from './summary-cards';
import { SummaryPage } from './summary-page';

interface OrderSummaryScreenProps {
  db: LocalDb;
  engine: SyncEngine;
  locationId: string;
  orderId: string;
}

/** An order that is over, to be read and to be made again. */
export function OrderSummaryScreen({ orderId, ...till }: OrderSummaryScreenProps) {
  const order = readOrder(till.db, resolveOrderId(till.db, orderId) ?? orderId);
  if (order && isFinishedStatus(order.status)) return <Summary {...till} order={order} status={order.status} />;
  return (
    <Screen belowBar>
      <PosText tone="muted" style={styles.gone}>
        Questo ordine non è più su questa cassa.
      </PosText>
    </Screen>
  );
}

type SummaryProps = Omit<OrderSummaryScreenProps, 'orderId'> & { order: WorkOrder; status: 'canceled' | 'closed' };

function Summary({ db, engine, locationId, order, status }: SummaryProps) {
  useCatalogVersion();
  const navigation = usePosNavigation();
  const openCustomer = useOpenCustomer();
  const reopen = useReopenFlow(db, engine, locationId);
  const money = moneyStatusOf(db, order.id, status);
  const actions = summaryActions(money, hasPermission(db, locationId, 'order.write'));
  const receipts = useOrderReceipts(db, engine, locationId, order.id, actions.receipts);
  const { title } = whereOf(order, readTables(db, locationId));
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
            lines={orderSummaryLines(readItems(db, order.id))}
            totalLabel={SUMMARY_TOTAL_LABELS[money]}
            totalAmount={formatEuro(orderTotals(db, order.id).totalCents)}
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
  return [displayNumber && displayNumberLabel(displayNumber), openedAt && `aperto ${openedAt}`, 'sola lettura']
    .filter(Boolean)
    .join(' · ');
}

const styles = StyleSheet.create({ gone: { padding: spacing.lg } });
