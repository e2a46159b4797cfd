import { PointsBlock } from '../../../checkout/loyalty/points-block';
import type { OrderReach } from '../../../checkout/order-info/order-info';
import { OrderInfoDialog } from '../../../checkout/order-info/order-info-dialog';
import { CustomerField } from '../../../customers/customer-field/customer-field';
import { TILL_CHANNEL } from '../../../store/catalogue/kinds';
import type { LocalDb } from '../../../store/local-db';
import { readOrder } from '../../../store/orders/work-order';
import { doSetOrderCustomer } from '../../../sync/gestures/fulfilment/order-customer';
import { notDoneKindsInLane } from '../../../sync/outbox/queue/outbox-queries';
import { changeTable } from '../gestures/tables';
import { orderInfo } from '../order-info';
import type { RegisterPage } from '../register-page';
import type { OrderLoyalty } from '../use-order-loyalty';

export interface OrderInfoProps {
  page: RegisterPage;
  visible: boolean;
  place: string;
  loyalty: OrderLoyalty | null;
}

function reachOf(db: LocalDb, orderId: string): OrderReach {
  const order = readOrder(db, orderId);
  const isOnlyHere = order === null || notDoneKindsInLane(db, order.id).includes('createOrder');
  return { serverUpdatedAt: order?.serverUpdatedAt ?? null, isOnlyHere };
}

/** What there is to know about the order in front: whose it is, and what their points buy. */
export function OrderInfo({ page, visible, place, loyalty }: OrderInfoProps) {
  const { db, orderId, state, closeDialog } = page;
  const { order, wedgedRule } = state.snapshot;
  const info = orderInfo({ page, state, place, loyalty, inBar: true });
  const locationId = page.locationId ?? '';
  const canWrite = page.writeReason === undefined;
  const choose = (customerId: string | null) =>
    void page.attempt('Non è stato possibile cambiare il cliente', () =>
      doSetOrderCustomer(db, { orderId: page.orderId, locationId, customerId }),
    );
  return (
    <OrderInfoDialog
      visible={visible}
      info={info}
      reach={reachOf(db, orderId)}
      wedgedRule={wedgedRule}
      onChangeTable={canWrite && page.layout.namesPlace ? () => void changeTable(page) : undefined}
      onDismiss={closeDialog}
    >
      {canWrite && info.channel === TILL_CHANNEL && (
        <CustomerField
          customerId={order?.customerId ?? null}
          forInvoice={false}
          hideQr
          searchContacts
          onPick={choose}
          onQueued={page.changed}
        />
      )}
      {loyalty && (
        <PointsBlock
          loyalty={loyalty.points}
          offReason={loyalty.offReason}
          orderId={orderId}
          onChanged={page.changed}
        />
      )}
    </OrderInfoDialog>
  );
}
