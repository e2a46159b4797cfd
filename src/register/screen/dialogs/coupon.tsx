import { graphqlExecutor } from '../../../api/execute-graphql';
import { CouponDialog } from '../../../checkout/loyalty/coupon-dialog';
import { useOnlineBlock } from '../../../checkout/loyalty/online-block';
import { orderTotals } from '../../../store/orders/order-totals';
import { readBusinessId } from '../../../store/settings/session-identity';
import type { RegisterPage } from '../register-page';

/** Takes a coupon off the order in front. */
export function Coupon({ page }: { page: RegisterPage }) {
  const { db, orderId } = page;
  return (
    <CouponDialog
      db={db}
      executor={graphqlExecutor}
      onChanged={page.changed}
      businessId={readBusinessId(db)}
      locationId={page.locationId ?? ''}
      orderId={orderId}
      totalCents={orderTotals(db, orderId).totalCents}
      offReason={useOnlineBlock(orderId)}
      onDismiss={page.closeDialog}
    />
  );
}
