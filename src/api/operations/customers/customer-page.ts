import { type AnswerOf, flag, listOf, number, text, textOrNull, value } from '../../fields-of';
import type { InvoiceStatus, OrderStatus, SalesChannel } from '../../schema-enums';
import { operation } from '../../operation';

const CUSTOMER_ORDER = {
  id: text,
  displayNumber: text,
  channel: value<SalesChannel>(),
  tableId: textOrNull,
  status: value<OrderStatus>(),
  createdAt: text,
  totalCents: number,
  remainingCents: number,
};
export interface CustomerOrder extends AnswerOf<typeof CUSTOMER_ORDER> {}

const CUSTOMER_ORDERS = {
  customerOrderStats: {
    $: 'locationId: $locationId, customerId: $customerId, from: $from',
    collectedCents: number,
    lastOrderAt: textOrNull,
  },
  /** Newest first. */
  ordersByLocation: {
    $: 'locationId: $locationId, customerId: $customerId, first: $first',
    nodes: listOf(CUSTOMER_ORDER),
  },
};
export interface CustomerOrders extends AnswerOf<typeof CUSTOMER_ORDERS> {}

export const PosCustomerOrdersDocument = operation<{
  locationId: string;
  customerId: string;
  from: string;
  first: number;
}>('query PosCustomerOrders($locationId: ID!, $customerId: ID!, $from: String!, $first: Int!)')(CUSTOMER_ORDERS);

const ISSUED_INVOICES = { hasMore: flag, nodes: listOf({ id: text }) };
export interface IssuedInvoices extends AnswerOf<typeof ISSUED_INVOICES> {}

/** Asked to be counted. */
export const PosCustomerIssuedInvoicesDocument = operation<{
  locationId: string;
  filter: { customerId: string; status: InvoiceStatus; documentDateFrom: string };
  first: number;
}>('query PosCustomerIssuedInvoices($locationId: ID!, $filter: InvoiceFilterInput!, $first: Int!)')({
  invoices: { $: 'locationId: $locationId, filter: $filter, first: $first', ...ISSUED_INVOICES },
});
