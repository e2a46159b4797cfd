import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import { commandRecord, type CommandRecord } from './command-record';

/** What every command of an order says. */
export interface OnOrder {
  orderId: string;
  locationId: string;
  occurredAt: string;
}

export interface OnItem extends OnOrder {
  itemId: string;
}

interface Waiting {
  waitsForLane?: string | null;
}

// The inputs are written out member by member: the cloud refuses a command over a single member that it doesn't know.
const order = ({ orderId, locationId }: OnOrder) => ({ orderId, locationId });
const item = ({ itemId, locationId }: OnItem) => ({ id: itemId, locationId });

const inLane = (kind: CommandKind, on: OnOrder, variables: CommandRecord['variables']): CommandRecord =>
  commandRecord(kind, on.orderId, on.occurredAt, variables);

const waiting = (command: CommandRecord, { waitsForLane }: Waiting): CommandRecord => ({ ...command, waitsForLane });

export interface NewOrder extends OnOrder {
  channel: string;
  people: number;
  tableId: string | null;
  terminalId?: string;
  note?: string;
}

export const createOrderCommand = (on: NewOrder) =>
  inLane('createOrder', on, {
    id: on.orderId,
    locationId: on.locationId,
    channel: on.channel,
    people: on.people,
    tableId: on.tableId,
    terminalId: on.terminalId,
    note: on.note,
  });

export const cancelOrderCommand = (on: OnOrder) =>
  inLane('cancelOrder', on, { ...order(on), reconcile: { occurredAt: on.occurredAt } });

export const discardOrderCommand = (on: OnOrder) => inLane('discardOrder', on, order(on));

export const closeOrderCommand = (on: OnOrder) =>
  inLane('closeOrder', on, { ...order(on), reconcile: { occurredAt: on.occurredAt } });

export const setOrderNoteCommand = (on: OnOrder & { note: string | null }) =>
  inLane('setOrderNote', on, { ...order(on), note: on.note });

export const moveOrderToTableCommand = (on: OnOrder & { tableId: string }) =>
  inLane('moveOrderToTable', on, { ...order(on), tableId: on.tableId });

export const setOrderPeopleCommand = (on: OnOrder & { people: number }) =>
  inLane('setOrderPeople', on, { ...order(on), people: on.people });

export interface NewOrderItem extends OnItem {
  productId: string;
  quantity: number;
  /** Price, rate and name only when the till set them itself: otherwise the catalogue's hold. */
  unitPriceCents?: number;
  /** In basis points. */
  vatRate?: number;
  name?: string;
  courseItemId?: string;
  modifierOptionIds: readonly string[];
}

export const addOrderItemCommand = (on: NewOrderItem) =>
  inLane('addOrderItem', on, {
    ...item(on),
    orderId: on.orderId,
    productId: on.productId,
    quantity: on.quantity,
    unitPriceCents: on.unitPriceCents,
    vatRate: on.vatRate,
    name: on.name,
    courseItemId: on.courseItemId,
    modifierOptionIds: [...on.modifierOptionIds],
  });

export interface NewFreeItem extends OnItem {
  name: string;
  unitPriceCents: number;
  vatRateBasisPoints: number;
  quantity: number;
  note?: string | null;
}

export const addFreeOrderItemCommand = (on: NewFreeItem) =>
  inLane('addFreeOrderItem', on, {
    id: on.itemId,
    ...order(on),
    name: on.name,
    unitPriceCents: on.unitPriceCents,
    vatRate: on.vatRateBasisPoints,
    quantity: on.quantity,
    note: on.note ?? undefined,
  });

export const removeOrderItemCommand = (on: OnItem) => inLane('removeOrderItem', on, item(on));

export const updateItemQuantityCommand = (on: OnItem & { quantity: number }) =>
  inLane('updateOrderItem', on, { ...item(on), quantity: on.quantity });

export const updateItemPriceCommand = (on: OnItem & { unitPriceCents: number }) =>
  inLane('updateOrderItem', on, { ...item(on), unitPriceCents: on.unitPriceCents });

export const setItemNoteCommand = (on: OnItem & { note: string | null }) =>
  inLane('updateOrderItem', on, { ...item(on), note: on.note });

export interface ItemModifiers extends OnItem {
  modifierOptionIds: readonly string[];
  printCorrection: boolean;
  note?: string | null;
  printedByTerminal?: boolean;
}

export const setOrderItemModifiersCommand = (on: ItemModifiers) =>
  inLane('setOrderItemModifiers', on, {
    ...item(on),
    modifierOptionIds: [...on.modifierOptionIds],
    printCorrection: on.printCorrection,
    note: on.note,
    printedByTerminal: on.printedByTerminal,
  });

export const reorderOrderItemsCommand = (on: OnOrder & { itemIds: readonly string[] }) =>
  inLane('reorderOrderItems', on, { ...order(on), itemIds: [...on.itemIds] });

export type DiscountAmount = { percentBasisPoints: number } | { amountCents: number };

export const applyOrderDiscountCommand = (on: OnOrder & { discountId: string; amount: DiscountAmount }) =>
  inLane('applyOrderDiscount', on, { id: on.discountId, ...order(on), ...on.amount });

export const addOrderCourseCommand = (on: OnOrder & { courseItemId: string; productId: string | null }) =>
  inLane('addOrderCourse', on, { id: on.courseItemId, ...order(on), productId: on.productId });

export const sendOrderCourseCommand = (on: OnOrder & { courseItemId: string; printedByTerminal?: boolean }) =>
  inLane('sendOrderCourse', on, {
    ...order(on),
    courseItemId: on.courseItemId,
    printedByTerminal: on.printedByTerminal,
  });

export interface KitchenSend extends OnOrder {
  printMode?: string;
  reprintSingleSheet?: boolean;
  /** Every new line when absent. */
  itemIds?: readonly string[];
  printedByTerminal?: boolean;
}

export const submitOrderCommand = (on: KitchenSend) =>
  inLane('submitOrder', on, {
    ...order(on),
    printMode: on.printMode,
    reprintSingleSheet: on.reprintSingleSheet,
    itemIds: on.itemIds && [...on.itemIds],
    printedByTerminal: on.printedByTerminal,
  });

export interface Pickup extends OnOrder, Waiting {
  /** Absent, the order keeps its customer; null takes them off. */
  customerId?: string | null;
  customerName: string | null;
  customerPhone: string | null;
  /** Null for as soon as possible. */
  scheduledAt: string | null;
}

export const setOrderPickupCommand = (on: Pickup) =>
  waiting(
    inLane('setOrderPickup', on, {
      ...order(on),
      customerId: on.customerId,
      customerName: on.customerName,
      customerPhone: on.customerPhone,
      scheduledAt: on.scheduledAt,
    }),
    on,
  );

export const setOrderCustomerCommand = (on: OnOrder & Waiting & { customerId: string | null }) =>
  waiting(inLane('setOrderCustomer', on, { ...order(on), customerId: on.customerId }), on);

export interface Delivery extends OnOrder, Waiting {
  /** Absent, the order keeps the customer's address that it has; null lets go of it. */
  addressId?: string | null;
  street: string | null;
  houseNumber: string | null;
  postalCode: string | null;
  city: string | null;
  province: string | null;
  notes: string | null;
  deliveryZoneId: string | null;
}

export const setOrderDeliveryCommand = (on: Delivery) =>
  waiting(
    inLane('setOrderDelivery', on, {
      ...order(on),
      addressId: on.addressId,
      street: on.street,
      houseNumber: on.houseNumber,
      postalCode: on.postalCode,
      city: on.city,
      province: on.province,
      notes: on.notes,
      deliveryZoneId: on.deliveryZoneId,
    }),
    on,
  );

/** A payment stands in its order's lane, so that it never arrives before what it pays. */
export const recordPaymentCommand = (on: Waiting & { variables: RecordPaymentInput; occurredAt: string }) =>
  waiting(commandRecord('recordPayment', on.variables.orderId, on.occurredAt, { ...on.variables }), on);
