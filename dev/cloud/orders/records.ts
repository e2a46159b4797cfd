import type { OrderStatus, PaymentMethod, SalesChannel } from '../../../src/api/schema-enums';
import type { OrderItemStatus, OrderItemType } from '../../../src/domain/order-lines/order-item';
import type { EmissionType, PaymentMode } from '../../../src/domain/payments/payment-vocabulary';
import { Records } from '../records';

export interface OrderRecord {
  readonly id: string;
  readonly locationId: string;
  readonly tableId: string | null;
  readonly channel: SalesChannel;
  readonly origin: 'online' | 'staff';
  readonly status: OrderStatus;
  readonly displayNumber: string;
  readonly people: number;
  readonly note: string | null;
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly kitchenReleaseAt: string | null;
  readonly customerId: string | null;
  readonly customerName: string | null;
  readonly customerPhone: string | null;
  readonly scheduledAt: string | null;
  readonly expectedAt: string | null;
  readonly addressId: string | null;
  readonly deliveryStreet: string | null;
  readonly deliveryHouseNumber: string | null;
  readonly deliveryPostalCode: string | null;
  readonly deliveryCity: string | null;
  readonly deliveryProvince: string | null;
  readonly deliveryNotes: string | null;
  readonly deliveryZoneId: string | null;
  /** Every line, each followed by its modifiers. */
  readonly lines: readonly OrderLineRecord[];
}

export interface OrderLineRecord {
  readonly id: string;
  readonly parentOrderItemId: string | null;
  readonly type: OrderItemType;
  readonly status: OrderItemStatus;
  readonly productId: string | null;
  readonly name: string;
  readonly note: string | null;
  readonly unitPriceCents: number;
  readonly quantity: number;
  readonly vatBasisPoints: number;
  readonly sortOrder: number;
  readonly coursePrintedAt: string | null;
}

export interface PaymentRecord {
  readonly id: string;
  readonly orderId: string;
  readonly locationId: string;
  readonly idempotencyKey: string | null;
  readonly mode: PaymentMode;
  readonly status: 'canceled' | 'completed' | 'created' | 'deferred' | 'failed' | 'processing';
  readonly method: PaymentMethod;
  readonly emissionType: EmissionType;
  readonly amountCents: number;
  readonly splitParts: number | null;
  readonly partsCovered: number | null;
  readonly createdAt: string;
  readonly lines: readonly { readonly sourceOrderItemId: string | null; readonly quantity: number }[];
}

export const orderRecords = () => ({
  orders: new Records<OrderRecord>(),
  payments: new Records<PaymentRecord>(),
});
