import type { InvoiceStatus, OrderStatus, SalesChannel } from '../schema-enums';
import { graphql } from '../graphql-executor';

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

export const PosCustomerOrdersDocument = graphql<
  CustomerOrders,
  { locationId: string; customerId: string; from: string; first: number }
>(`
  query PosCustomerOrders($locationId: ID!, $customerId: ID!, $from: String!, $first: Int!) {
    customerOrderStats(locationId: $locationId, customerId: $customerId, from: $from) {
      collectedCents
      lastOrderAt
    }
    ordersByLocation(locationId: $locationId, customerId: $customerId, first: $first) {
      nodes {
        id
        displayNumber
        channel
        tableId
        status
        createdAt
        totalCents
        remainingCents
      }
    }
  }
`);

export interface IssuedInvoices {
  hasMore: boolean;
  nodes: { id: string }[];
}

/** Asked to be counted. */
export const PosCustomerIssuedInvoicesDocument = graphql<
  { invoices: IssuedInvoices },
  { locationId: string; filter: { customerId: string; status: InvoiceStatus; documentDateFrom: string }; first: number }
>(`
  query PosCustomerIssuedInvoices($locationId: ID!, $filter: InvoiceFilterInput!, $first: Int!) {
    invoices(locationId: $locationId, filter: $filter, first: $first) {
      hasMore
      nodes {
        id
      }
    }
  }
`);
