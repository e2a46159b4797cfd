import { type AnswerOf, flag, listOf, number, text, textOrNull } from '../../fields-of';
import { operation } from '../../operation';

/** A payment that waits for its invoice. */
const PAYMENT_TO_INVOICE = {
  id: text,
  orderNumber: textOrNull,
  date: text,
  grossCents: number,
  /** By when it is to be invoiced. */
  deadline: text,
};
export interface PaymentToInvoice extends AnswerOf<typeof PAYMENT_TO_INVOICE> {}

const CUSTOMER_TO_INVOICE = {
  customerId: text,
  name: text,
  grossCents: number,
  missingFiscalData: flag,
  /** The rule that keeps the customer from being invoiced. */
  blockedRule: textOrNull,
  payments: listOf(PAYMENT_TO_INVOICE),
  /** The office invoices these. */
  deliveryNotes: listOf({ id: text }),
};
export interface CustomerToInvoice extends AnswerOf<typeof CUSTOMER_TO_INVOICE> {}

export const PosCustomersToInvoiceDocument = operation<{ locationId: string; through: string }>(
  'query PosCustomersToInvoice($locationId: ID!, $through: String!)',
)({ customersToInvoice: listOf({ $: 'locationId: $locationId, through: $through', ...CUSTOMER_TO_INVOICE }) });

export interface CreateWorkInvoice {
  locationId: string;
  selection: { customerId: string; paymentIds: string[] };
  /** Null leaves the series to the cloud. */
  seriesId: string | null;
  send: boolean;
}

export const PosCreateWorkInvoiceDocument = operation<CreateWorkInvoice>(
  'mutation PosCreateWorkInvoice($locationId: ID!, $selection: WorkInvoiceSelectionInput!, $seriesId: ID, $send: Boolean)',
)({
  createWorkInvoice: {
    $: 'locationId: $locationId, selection: $selection, seriesId: $seriesId, send: $send',
    id: text,
  },
});
