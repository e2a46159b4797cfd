import { operation } from '../../operation';

/** A payment that waits for its invoice. */
export interface PaymentToInvoice {
  id: string;
  orderNumber: string | null;
  date: string;
  grossCents: number;
  /** By when it is to be invoiced. */
  deadline: string;
}

export interface CustomerToInvoice {
  customerId: string;
  name: string;
  grossCents: number;
  missingFiscalData: boolean;
  /** The rule that keeps the customer from being invoiced. */
  blockedRule: string | null;
  payments: PaymentToInvoice[];
  /** The office invoices these. */
  deliveryNotes: { id: string }[];
}

export const PosCustomersToInvoiceDocument = operation<
  { customersToInvoice: CustomerToInvoice[] },
  { locationId: string; through: string }
>('query PosCustomersToInvoice($locationId: ID!, $through: String!)', {
  customersToInvoice: {
    $: 'locationId: $locationId, through: $through',
    customerId: true,
    name: true,
    grossCents: true,
    missingFiscalData: true,
    blockedRule: true,
    payments: { id: true, orderNumber: true, date: true, grossCents: true, deadline: true },
    deliveryNotes: { id: true },
  },
});

export interface CreateWorkInvoice {
  locationId: string;
  selection: { customerId: string; paymentIds: string[] };
  /** Null leaves the series to the cloud. */
  seriesId: string | null;
  send: boolean;
}

export const PosCreateWorkInvoiceDocument = operation<{ createWorkInvoice: { id: string } }, CreateWorkInvoice>(
  'mutation PosCreateWorkInvoice($locationId: ID!, $selection: WorkInvoiceSelectionInput!, $seriesId: ID, $send: Boolean)',
  {
    createWorkInvoice: {
      $: 'locationId: $locationId, selection: $selection, seriesId: $seriesId, send: $send',
      id: true,
    },
  },
);
