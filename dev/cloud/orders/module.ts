import type { PermissionKey } from '../../../src/domain/permission-keys';
import type { CloudModule, RootField } from '../cloud-module';
import type { CloudContext } from '../context';
import { moveToTable, setCustomer, setDelivery, setPickup, type SetOrderCustomer } from './fulfilment';
import { payWithGiftCard, sellGiftCard } from './gift-cards';
import { sendCourse, submitOrder } from './kitchen/send';
import { addFreeItem, addItem } from './lines/add';
import { updateItem } from './lines/change';
import { addCourse } from './lines/course';
import { setPeople } from './lines/covers';
import { applyDiscount } from './lines/discount';
import { setModifiers } from './lines/modifiers';
import { reorderItems } from './lines/places';
import { removeItem } from './lines/remove';
import { applyCoupon, redeemReward } from './loyalty';
import { keepOrder, openOrderOf, orderAt, refuseOrder, type OfLine, type OfOrder } from './order';
import { customerOrderStats } from './customer-stats';
import { archiveCanceledOrders, cancelOrder, closeOrder, createOrder, discardOrder } from './order-life';
import { orderPage } from './order-pages';
import { orderView } from './order-view';
import { placeOnlineOrder, setFulfillmentState } from './online/online-order';
import { recordPayment } from './payments/payment';
import { receiptsModule } from './receipts/module';
import type { OrderLineRecord, OrderRecord } from './records';

type Changes = Partial<OrderRecord> | void;

/** A command on an open order. Whatever it changes, the order is answered whole. */
const onOrder = <Input>(
  change: (context: CloudContext, order: OrderRecord, input: Input) => Changes,
  needs: PermissionKey = 'order.write',
): RootField => ({
  needs,
  resolve: ({ input }: { input: Input & OfOrder }, context) => {
    const order = openOrderOf(context, input);
    return keepOrder(context, { ...order, ...change(context, order, input) });
  },
});

/** The same for commands that name a line and leave it to the cloud to know whose it is. */
const onLine = <Input>(
  change: (context: CloudContext, order: OrderRecord, line: OrderLineRecord, input: Input) => Changes,
): RootField => ({
  needs: 'order.write',
  resolve: ({ input }: { input: Input & OfLine }, context) => {
    const line = context.state.orderLines.get(input.id);
    if (!line) throw refuseOrder('order_item_not_found');
    const order = openOrderOf(context, { orderId: line.orderId, locationId: input.locationId });
    return keepOrder(context, { ...order, ...change(context, order, line, input) });
  },
});

/** A command that does everything itself. */
const command = <Input>(needs: PermissionKey, run: (input: Input, context: CloudContext) => unknown): RootField => ({
  needs,
  resolve: ({ input }: { input: Input }, context) => run(input, context),
});

/** Guests who ask for an invoice have often paid already. */
function setOrderCustomer(input: SetOrderCustomer, context: CloudContext) {
  const order = orderAt(context, input);
  if (order.status === 'canceled') throw refuseOrder('order_not_open', { currentStatus: order.status });
  return keepOrder(context, { ...order, ...setCustomer(context, order, input) });
}

export const ordersModule: CloudModule = {
  Query: {
    ordersByLocation: { needs: 'order.read', resolve: orderPage },
    order: {
      needs: 'order.read',
      resolve: ({ id, locationId }: OfLine, { state }) => {
        const order = state.orders.get(id);
        return order?.locationId === locationId ? orderView(state, order) : null;
      },
    },
    customerOrderStats: { needs: 'order.read', resolve: customerOrderStats },
    ...receiptsModule.Query,
  },
  Mutation: {
    createOrder: command('order.write', createOrder),
    closeOrder: command('order.write', closeOrder),
    cancelOrder: command('order.cancel', cancelOrder),
    discardOrder: command('order.discard', discardOrder),
    archiveCanceledOrders: command('order.close', archiveCanceledOrders),
    addOrderItem: onOrder(addItem),
    addFreeOrderItem: onOrder(addFreeItem),
    updateOrderItem: onLine(updateItem),
    setOrderItemModifiers: onLine(setModifiers),
    removeOrderItem: onLine(removeItem),
    reorderOrderItems: onOrder(reorderItems),
    setOrderNote: onOrder((_context, _order, { note = null }: { note?: string | null }) => ({ note })),
    applyOrderDiscount: onOrder(applyDiscount, 'order.discount'),
    addOrderCourse: onOrder(addCourse),
    sendOrderCourse: onOrder(sendCourse),
    submitOrder: onOrder(submitOrder),
    setOrderPickup: onOrder(setPickup),
    setOrderCustomer: command('order.write', setOrderCustomer),
    setOrderDelivery: onOrder(setDelivery),
    moveOrderToTable: onOrder(moveToTable, 'order.move'),
    setOrderPeople: onOrder(setPeople),
    redeemReward: onOrder(redeemReward, 'loyalty.till'),
    applyCoupon: onOrder(applyCoupon, 'loyalty.till'),
    recordPayment: command('payment.write', recordPayment),
    payWithGiftCard: command('loyalty.till', payWithGiftCard),
    sellGiftCard: command('loyalty.till', sellGiftCard),
    placeOnlineOrder: command('order.write', placeOnlineOrder),
    setFulfillmentState: onOrder(setFulfillmentState),
    ...receiptsModule.Mutation,
  },
  Subscription: { orderUpdated: 'order.read' },
};
