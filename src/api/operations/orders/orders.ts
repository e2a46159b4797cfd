import { type AnswerOf, fieldsOf, listOf, number, text, textOrNull, value } from '../../fields-of';
import type { OrderItemStatus, OrderItemType } from '../../../domain/order-lines/order-item';
import type { OrderStatus, SalesChannel } from '../../schema-enums';
import { graphql } from '../../graphql-executor';
import { commandsAnswering } from '../tills/command';

const LINE = {
  id: text,
  orderId: text,
  parentOrderItemId: textOrNull,
  type: value<OrderItemType>(),
  status: value<OrderItemStatus>(),
  productId: textOrNull,
  name: text,
  note: textOrNull,
  unitPriceCents: number,
  quantity: number,
  /** Whole percent. */
  vatRate: number,
  sortOrder: number,
  coursePrintedAt: textOrNull,
  primaryDepartmentIds: listOf(text),
  secondaryDepartmentIds: listOf(text),
};
export interface ServerModifier extends AnswerOf<typeof LINE> {}

const ORDER = {
  id: text,
  locationId: text,
  tableId: textOrNull,
  channel: value<SalesChannel>(),
  origin: value<'online' | 'staff' | null>(),
  kitchenReleaseAt: textOrNull,
  status: value<OrderStatus>(),
  displayNumber: text,
  note: textOrNull,
  paidCents: number,
  totalCents: number,
  createdAt: text,
  updatedAt: text,
  customerId: textOrNull,
  customerName: textOrNull,
  customerPhone: textOrNull,
  addressId: textOrNull,
  scheduledAt: textOrNull,
  expectedAt: textOrNull,
  deliveryStreet: textOrNull,
  deliveryHouseNumber: textOrNull,
  deliveryPostalCode: textOrNull,
  deliveryCity: textOrNull,
  deliveryProvince: textOrNull,
  deliveryNotes: textOrNull,
  deliveryZoneId: textOrNull,
  /** The top-level lines; a modifier carries no modifiers of its own. */
  items: listOf({ ...LINE, modifiers: listOf(LINE) }),
};
export interface ServerOrder extends AnswerOf<typeof ORDER> {}

/** The order on the wire: whatever answers an order answers it in this one shape. */
export const PosOrderFieldsFragment = graphql(`fragment PosOrderFields on Order { ${fieldsOf(ORDER)} }`);

interface OrderPage<Node> {
  hasMore: boolean;
  nodes: Node[];
}

export const PosOpenOrdersDocument = graphql<
  { ordersByLocation: OrderPage<ServerOrder> & { endCursor: string | null; serverTime: string } },
  { locationId: string; first: number; after?: string | null }
>(
  `
    query PosOpenOrders($locationId: ID!, $first: Int!, $after: String) {
      ordersByLocation(locationId: $locationId, status: open, first: $first, after: $after) {
        hasMore
        endCursor
        serverTime
        nodes {
          ...PosOrderFields
        }
      }
    }
  `,
  [PosOrderFieldsFragment],
);

export const PosChangedOrdersDocument = graphql<
  { ordersByLocation: OrderPage<ServerOrder> & { serverTime: string } },
  { locationId: string; first: number; updatedAfter: string }
>(
  `
    query PosChangedOrders($locationId: ID!, $first: Int!, $updatedAfter: DateTime!) {
      ordersByLocation(locationId: $locationId, first: $first, updatedAfter: $updatedAfter) {
        hasMore
        serverTime
        nodes {
          ...PosOrderFields
        }
      }
    }
  `,
  [PosOrderFieldsFragment],
);

export const PosOrderDocument = graphql<{ order: ServerOrder | null }, { locationId: string; id: string }>(
  `
    query PosOrder($locationId: ID!, $id: ID!) {
      order(id: $id, locationId: $locationId) {
        ...PosOrderFields
      }
    }
  `,
  [PosOrderFieldsFragment],
);

export const OrderUpdatedDocument = graphql<{ orderUpdated: ServerOrder }, { locationId: string }>(
  `
    subscription OrderUpdated($locationId: ID!) {
      orderUpdated(locationId: $locationId) {
        ...PosOrderFields
      }
    }
  `,
  [PosOrderFieldsFragment],
);

const orderCommand = commandsAnswering<ServerOrder>('...PosOrderFields', [PosOrderFieldsFragment]);

export const CreateOrderDocument = orderCommand('createOrder');
export const AddOrderItemDocument = orderCommand('addOrderItem');
export const RemoveOrderItemDocument = orderCommand('removeOrderItem');
export const CloseOrderDocument = orderCommand('closeOrder');
export const CancelOrderDocument = orderCommand('cancelOrder');
export const DiscardOrderDocument = orderCommand('discardOrder');
export const UpdateOrderItemDocument = orderCommand('updateOrderItem');
export const SetOrderItemModifiersDocument = orderCommand('setOrderItemModifiers');
export const SetOrderNoteDocument = orderCommand('setOrderNote');
export const ReorderOrderItemsDocument = orderCommand('reorderOrderItems');
export const AddFreeOrderItemDocument = orderCommand('addFreeOrderItem');
export const ApplyOrderDiscountDocument = orderCommand('applyOrderDiscount');
export const AddOrderCourseDocument = orderCommand('addOrderCourse');
export const SendOrderCourseDocument = orderCommand('sendOrderCourse');
export const SubmitOrderDocument = orderCommand('submitOrder');
export const SetOrderPickupDocument = orderCommand('setOrderPickup');
export const SetOrderCustomerDocument = orderCommand('setOrderCustomer');
export const SetOrderDeliveryDocument = orderCommand('setOrderDelivery');
export const MoveOrderToTableDocument = orderCommand('moveOrderToTable');
export const SetOrderPeopleDocument = orderCommand('setOrderPeople');
