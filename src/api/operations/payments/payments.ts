import {
  type AnswerOf,
  fieldsOf,
  flag,
  listOf,
  number,
  numberOrNull,
  orNull,
  text,
  textOrNull,
  value,
} from '../../fields-of';
import type { EmissionType, PaymentMode } from '../../../domain/payments/payment-vocabulary';
import type { PaymentMethod } from '../../schema-enums';
import { operation } from '../../operation';
import { commandsAnswering } from '../tills/command';

const PAYMENT = {
  id: text,
  /** The id under which a till recorded the payment; null when it was taken elsewhere. */
  idempotencyKey: textOrNull,
  mode: value<PaymentMode>(),
  status: value<'canceled' | 'completed' | 'created' | 'deferred' | 'failed' | 'processing'>(),
  method: value<PaymentMethod>(),
  amountCents: number,
  splitParts: numberOrNull,
  partsCovered: numberOrNull,
  createdAt: text,
  emissionType: value<EmissionType>(),
  lines: listOf({ sourceOrderItemId: textOrNull, quantity: number }),
};
export interface ServerPayment extends AnswerOf<typeof PAYMENT> {}

const ORDER_PAYMENTS = { id: text, payments: listOf(PAYMENT) };
export interface OrderWithPayments extends AnswerOf<typeof ORDER_PAYMENTS> {}

export const PosOpenOrderPaymentsDocument = operation<{ locationId: string; first: number; after?: string | null }>(
  'query PosOpenOrderPayments($locationId: ID!, $first: Int!, $after: String)',
)({
  ordersByLocation: {
    $: 'locationId: $locationId, status: open, first: $first, after: $after',
    hasMore: flag,
    endCursor: textOrNull,
    nodes: listOf(ORDER_PAYMENTS),
  },
});

export const PosOneOrderPaymentsDocument = operation<{ locationId: string; id: string }>(
  'query PosOneOrderPayments($locationId: ID!, $id: ID!)',
)({ order: orNull({ $: 'id: $id, locationId: $locationId', ...ORDER_PAYMENTS }) });

export const RecordPaymentDocument = commandsAnswering(
  fieldsOf({ id: text, amountCents: number, status: PAYMENT.status }),
)('recordPayment');
