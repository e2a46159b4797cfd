import type { InvoiceStatus, OrderStatus, SalesChannel } from '../../schema-enums';
import { operation } from '../../operation';

export interface CustomerOrder {
  id: string;
  displayNumber: string;
  channel: SalesChannel;
  tableId: string | null;
  status: OrderStatus;
  createdAt: string;
  totalCents: number;
  remainingCents: number;
}

export interface CustomerOrders {
  customerOrderStats: { collectedCents: number; lastOrderAt: string | null };
  /** Newest first. */
  ordersByLocation: { nodes: CustomerOrder[] };
}

export const PosCustomerOrdersDocument = operation<
  CustomerOrders,
  { locationId: string; customerId: string; from: string; first: number }
>('query PosCustomerOrders($locationId: ID!, $customerId: ID!, $from: String!, $first: Int!)', {
  customerOrderStats: {
    $: 'locationId: $locationId, customerId: $customerId, from: $from',
    collectedCents: true,
    lastOrderAt: true,
  },
  ordersByLocation: {
    $: 'locationId: $locationId, customerId: $customerId, first: $first',
    nodes: {
      id: true,
      displayNumber: true,
      channel: true,
      tableId: true,
      status: true,
      createdAt: true,
      totalCents: true,
      remainingCents: true,
    },
  },
});

export interface IssuedInvoices {
  hasMore: boolean;
  nodes: { id: string }[];
}

/** Asked to be counted. */
export const PosCustomerIssuedInvoicesDocument = operation<
  { invoices: IssuedInvoices },
  { locationId: string; filter: { customerId: string; status: InvoiceStatus; documentDateFrom: string }; first: number }
>('query PosCustomerIssuedInvoices($locationId: ID!, $filter: InvoiceFilterInput!, $first: Int!)', {
  invoices: { $: 'locationId: $locationId, filter: $filter, first: $first', hasMore: true, nodes: { id: true } },
});
