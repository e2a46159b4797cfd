import { OrdersScreen } from '../../../../orders/list/orders-screen';
import { OrderSummaryScreen } from '../../../../orders/summary/order-summary-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useLocalStack } from '../../local-stack-context';

function Orders({ locationId }: ScreenProps['Orders']) {
  const { db, engine } = useLocalStack();
  return <OrdersScreen db={db} engine={engine} locationId={locationId} />;
}

function OrderSummary({ locationId, orderId }: ScreenProps['OrderSummary']) {
  const { db, engine } = useLocalStack();
  return <OrderSummaryScreen db={db} engine={engine} locationId={locationId} orderId={orderId} />;
}

export const ORDER_SCREENS = { Orders, OrderSummary } satisfies PosScreens;
