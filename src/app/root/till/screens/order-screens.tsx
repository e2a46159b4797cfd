import { OrdersScreen } from '../../../../orders/list/orders-screen';
import { OrderSummaryScreen } from '../../../../orders/summary/order-summary-screen';
import { ChannelOrdersScreen } from '../../../../orders/takeaway/channel-orders-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useTill } from '../../../../ui/navigation/till';

function Orders({ locationId }: ScreenProps['Orders']) {
  const { db, engine } = useTill();
  return <OrdersScreen db={db} engine={engine} locationId={locationId} />;
}

function OrderSummary({ locationId, orderId }: ScreenProps['OrderSummary']) {
  const { db, engine } = useTill();
  return <OrderSummaryScreen db={db} engine={engine} locationId={locationId} orderId={orderId} />;
}

function Takeaway({ locationId }: ScreenProps['Takeaway']) {
  const { db, engine } = useTill();
  return (
    <ChannelOrdersScreen
      db={db}
      engine={engine}
      locationId={locationId}
      channel="takeaway"
      newLabel="+ Nuovo asporto"
      emptyText="Nessun asporto aperto."
    />
  );
}

function Delivery({ locationId }: ScreenProps['Delivery']) {
  const { db, engine } = useTill();
  return (
    <ChannelOrdersScreen
      db={db}
      engine={engine}
      locationId={locationId}
      channel="delivery"
      newLabel="+ Nuovo domicilio"
      emptyText="Nessun domicilio aperto."
    />
  );
}

export const ORDER_SCREENS = { Orders, OrderSummary, Takeaway, Delivery } satisfies PosScreens;
