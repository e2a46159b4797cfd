import { FulfillmentDialog } from '../../../checkout/fulfilment/fulfillment-dialog';
import type { FulfillmentOpened } from '../../../checkout/fulfilment/fulfillment-form';
import { wedgedText } from '../../../checkout/order-info/order-info';
import { oldHeadNotice } from '../../../orders/on-sheet';
import { orderTotals } from '../../../store/orders/order-totals';
import type { RegisterPage } from '../register-page';

export interface FulfillmentProps {
  page: RegisterPage;
  opened: FulfillmentOpened | null;
}

/** Who gets the order in front, how and when. */
export function Fulfillment({ page, opened }: FulfillmentProps) {
  const { db, state, closeDialog } = page;
  const { order, laneWedged, wedgedRule } = state.snapshot;
  if (order === null) return null;
  return (
    <FulfillmentDialog
      order={order}
      totalCents={orderTotals(db, order.id).totalCents}
      opened={opened}
      wedgedReason={laneWedged ? wedgedText(wedgedRule) : null}
      orderToFill={page.orderToFill}
      onTyping={page.noteTyped}
      onDismiss={closeDialog}
      onQueued={page.changed}
      onSaved={() => {
        closeDialog();
        page.changed();
        const saved = page.state.snapshot.order;
        const notice = saved && oldHeadNotice(db, order, saved);
        if (notice) page.blocked(notice);
      }}
    />
  );
}
