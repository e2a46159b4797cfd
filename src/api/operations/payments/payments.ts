import type { Selection } from '../../fields-of';
import type { EmissionType, PaymentMode } from '../../../domain/payments/payment-vocabulary';
import type { PaymentMethod } from '../../schema-enums';
import { operation } from '../../operation';
import { commandsAnswering } from '../tills/command';
import type { OrderPage } from '../orders/orders';

export interface ServerPayment {
  id: string;
  /** The id under which a till recorded the payment; null when it was taken elsewhere. */
  idempotencyKey: string | null;
  mode: PaymentMode;
  status: 'canceled' | 'completed' | 'created' | 'deferred' | 'failed' | 'processing';
  method: PaymentMethod;
  amountCents: number;
  splitParts: number | null;
  partsCovered: number | null;
  createdAt: string;
  emissionType: EmissionType;
  lines: { sourceOrderItemId: string | null; quantity: number }[];
}

export interface OrderWithPayments {
  id: string;
  payments: ServerPayment[];
}

const ORDER_PAYMENTS: Selection<OrderWithPayments> = {
  id: true,
  payments: {
    id: true,
    idempotencyKey: true,
    mode: true,
    status: true,
    method: true,
    amountCents: true,
    splitParts: true,
    partsCovered: true,
    createdAt: true,
    emissionType: true,
    lines: { sourceOrderItemId: true, quantity: true },
  },
};

export const PosOpenOrderPaymentsDocument = operation<
  { ordersByLocation: OrderPage<OrderWithPayments> & { endCursor: string | null } },
  { locationId: string; first: number; after?: string | null }
>('query PosOpenOrderPayments($locationId: ID!, $first: Int!, $after: String)', {
  ordersByLocation: {
    $: 'locationId: $locationId, status: open, first: $first, after: $after',
    hasMore: true,
    endCursor: true,
    nodes: ORDER_PAYMENTS,
  },
});

export const PosOneOrderPaymentsDocument = operation<
  { order: OrderWithPayments | null },
  { locationId: string; id: string }
>('query PosOneOrderPayments($locationId: ID!, $id: ID!)', {
  order: { $: 'id: $id, locationId: $locationId', ...ORDER_PAYMENTS },
});

export const RecordPaymentDocument =
  commandsAnswering<Pick<ServerPayment, 'id' | 'amountCents' | 'status'>>('id amountCents status')('recordPayment');
