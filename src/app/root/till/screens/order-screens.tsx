import { OrdersScreen } from '../../../../orders/list/orders-screen';
import { OrderSummaryScreen } from '../../../../orders/summary/order-summary-screen';
import { DeliveryScreen, TakeawayScreen } from '../../../../orders/takeaway/channel-orders-screen';
import type { PosScreens } from '../../../../ui/routes/pos-screens';

export const ORDER_SCREENS = {
  Orders: OrdersScreen,
  OrderSummary: OrderSummaryScreen,
  Takeaway: TakeawayScreen,
  Delivery: DeliveryScreen,
} satisfies PosScreens;
