import type { OrderStatus, PaymentMethod, ReceiptKind, SalesChannel } from '../../../src/api/schema-enums';
import type { OrderItemStatus, OrderItemType } from '../../../src/domain/order-lines/order-item';
import type { EmissionType, PaymentMode } from '../../../src/domain/payments/payment-vocabulary';
import type { LocationRecord } from '../identity/records';
import { Records } from '../records';

export type FulfillmentState = 'done' | 'out' | 'preparing' | 'ready';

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
  /** Of an order that leaves the house. Absent, the kitchen's own progress tells. */
  readonly fulfillmentState?: FulfillmentState | null;
  /** Since when a canceled order is out of the way. */
  readonly archivedAt?: string;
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
}

export interface OrderLineRecord {
  readonly id: string;
  readonly orderId: string;
  /** The dish that this line is a modifier of. */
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
  /** A discount over several VAT rates is a line for each of them. They come and go together. */
  readonly discountId: string | null;
}

/** How many orders a location has taken on a business day; the id names both. */
export interface OrderCountRecord {
  readonly id: string;
  readonly count: number;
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
  readonly lines: readonly PaymentLine[];
}

/** What a payment's document says was sold. */
export interface PaymentLine {
  readonly description: string;
  readonly quantity: number;
  readonly unitPriceCents: number | null;
  /** Basis points. */
  readonly vatRate: number;
  readonly grossCents: number;
  readonly taxableCents: number;
  readonly vatCents: number;
  readonly sourceOrderItemId: string | null;
}

type ReceiptProvider = NonNullable<LocationRecord['receiptProvider']>;

/** Where a payment's receipt stands. */
export interface ReceiptRecord {
  readonly id: string;
  readonly paymentId: string;
  readonly locationId: string;
  readonly kind: ReceiptKind;
  readonly status: 'discarded' | 'issued' | 'pending';
  readonly provider: ReceiptProvider;
  /** The till that is to print it. */
  readonly terminalId: string | null;
  readonly issuedAt: string | null;
  readonly numbers: FiscalNumbers | null;
  readonly printerFailure: 'refused' | 'uncertain' | null;
  readonly digitalCopyUrl: string | null;
}

/** What identifies a printed fiscal document. */
export interface FiscalNumbers {
  readonly fiscalNumber: string;
  readonly fiscalDate: string;
  readonly zRepNumber: string;
  readonly printerSerial: string;
}

export interface FiscalDayCloseRecord {
  readonly id: string;
  readonly locationId: string;
  readonly printerId: string;
  readonly zNumber: string | null;
  readonly closedAt: string;
}

/** What a printer's closure says, as the till read it. */
export interface FiscalZReportRecord {
  readonly id: string;
  readonly locationId: string;
  readonly printerId: string;
  readonly zNumber: string;
  readonly grossCents: number;
  readonly netCents: number;
}

/** What the cloud has for a till to print, until the till has taken it. The id is the document's own. */
export interface PrintJobRecord {
  readonly id: string;
  readonly locationId: string;
  readonly terminalId: string;
  readonly topic: 'order-tickets' | 'payments';
  readonly message: object;
  /** The till has it, and may print it at any moment. */
  readonly isTaken?: boolean;
}

export const orderRecords = () => ({
  orders: new Records<OrderRecord>(),
  orderLines: new Records<OrderLineRecord>(),
  orderCounts: new Records<OrderCountRecord>(),
  payments: new Records<PaymentRecord>(),
  receipts: new Records<ReceiptRecord>(),
  fiscalDayCloses: new Records<FiscalDayCloseRecord>(),
  fiscalZReports: new Records<FiscalZReportRecord>(),
  printJobs: new Records<PrintJobRecord>(),
});
