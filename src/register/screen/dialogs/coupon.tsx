import { CouponDialog } from '../../../checkout/loyalty/coupon-dialog';
import { useOnlineBlock } from '../../../checkout/loyalty/online-block';
import { orderTotals } from '../../../store/orders/order-totals';
import type { RegisterPage } from '../register-page';

/** Takes a coupon off the order in front. */
export function Coupon({ page }: { page: RegisterPage }) {
  const { db, orderId } = page;
  return (
    <CouponDialog
      onChanged={page.changed}
      orderId={orderId}
      totalCents={orderTotals(db, orderId).totalCents}
      offReason={useOnlineBlock(orderId)}
      onDismiss={page.closeDialog}
    />
  );
}
