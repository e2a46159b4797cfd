import type { OrderItemStatus, OrderItemType } from '../../../domain/order-lines/order-item';
import type { OrderStatus, SalesChannel } from '../../schema-enums';
import { fieldsOf, type Selection } from '../../fields-of';
import { graphql } from '../../graphql-executor';
import { commandsAnswering } from '../tills/command';

export interface ServerModifier {
  id: string;
  orderId: string;
  parentOrderItemId: string | null;
  type: OrderItemType;
  status: OrderItemStatus;
  productId: string | null;
  name: string;
  note: string | null;
  unitPriceCents: number;
  quantity: number;
  /** Whole percent. */
  vatRate: number;
  sortOrder: number;
  coursePrintedAt: string | null;
  primaryDepartmentIds: string[];
  secondaryDepartmentIds: string[];
}

export interface ServerOrderItem extends ServerModifier {
  modifiers: ServerModifier[];
}

export interface ServerOrder {
  id: string;
  locationId: string;
  tableId: string | null;
  channel: SalesChannel;
  origin: 'online' | 'staff' | null;
  kitchenReleaseAt: string | null;
  status: OrderStatus;
  displayNumber: string;
  note: string | null;
  paidCents: number;
  totalCents: number;
  createdAt: string;
  updatedAt: string;
  customerId: string | null;
  customerName: string | null;
  customerPhone: string | null;
  addressId: string | null;
  scheduledAt: string | null;
  expectedAt: string | null;
  deliveryStreet: string | null;
  deliveryHouseNumber: string | null;
  deliveryPostalCode: string | null;
  deliveryCity: string | null;
  deliveryProvince: string | null;
  deliveryNotes: string | null;
  deliveryZoneId: string | null;
  /** The top-level lines; a modifier carries no modifiers of its own. */
  items: ServerOrderItem[];
}

const LINE: Selection<ServerModifier> = {
  id: true,
  orderId: true,
  parentOrderItemId: true,
  type: true,
  status: true,
  productId: true,
  name: true,
  note: true,
  unitPriceCents: true,
  quantity: true,
  vatRate: true,
  sortOrder: true,
  coursePrintedAt: true,
  primaryDepartmentIds: true,
  secondaryDepartmentIds: true,
};

const ORDER_FIELDS = fieldsOf<ServerOrder>({
  id: true,
  locationId: true,
  tableId: true,
  channel: true,
  origin: true,
  kitchenReleaseAt: true,
  status: true,
  displayNumber: true,
  note: true,
  paidCents: true,
  totalCents: true,
  createdAt: true,
  updatedAt: true,
  customerId: true,
  customerName: true,
  customerPhone: true,
  addressId: true,
  scheduledAt: true,
  expectedAt: true,
  deliveryStreet: true,
  deliveryHouseNumber: true,
  deliveryPostalCode: true,
  deliveryCity: true,
  deliveryProvince: true,
  deliveryNotes: true,
  deliveryZoneId: true,
  items: { ...LINE, modifiers: LINE },
});

/** The order on the wire: whatever answers an order answers it in this one shape. */
export const PosOrderFieldsFragment = graphql(`fragment PosOrderFields on Order { ${ORDER_FIELDS} }`);

export interface OrderPage<Node> {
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
