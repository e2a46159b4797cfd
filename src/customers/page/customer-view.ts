import type { CustomerOrder, CustomerOrders, IssuedInvoices } from '../../api/operations/customers/customer-page';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { OrderStatus } from '../../api/schema-enums';
import { joined } from '../../domain/joined';
import { houseWall } from '../../domain/time/house-zone';
import { ordersText } from '../../documents/issue-invoice/invoice-selection';
import { whereOf } from '../../orders/where-of';
import type { ContactRecord, CustomerRecord } from '../../store/customers/records';
import { dayLabel } from '../../ui/kit/text/days';
import { formatEuro } from '../../ui/kit/text/euro';
import { legalAddressText } from '../customer-field/customer-texts';

export interface LabelledText {
  label: string;
  value: string;
}

/** What the till holds about a customer; what it doesn't know is left out. */
export function customerData(customer: CustomerRecord, contacts: readonly ContactRecord[]): LabelledText[] {
  const { vatNumber, fiscalCode, pecEmail } = customer;
  const invoiceEmails = new Set(contacts.map(({ receivesInvoices, email }) => (receivesInvoices ? email : null)));
  return [
    vatNumber ? { label: 'Partita IVA', value: vatNumber } : { label: 'Codice fiscale', value: fiscalCode ?? '' },
    { label: 'Indirizzo', value: legalAddressText(customer) },
    { label: 'PEC', value: pecEmail ?? '' },
    { label: 'Fatture per email a', value: joined(', ', ...invoiceEmails) },
  ].filter(({ value }) => value !== '');
}

/** The house's wall clock as 2026-03-07T20:05; a text that is no instant comes back as it is. */
function wallClock(instant: string): string {
  const time = Date.parse(instant);
  return Number.isNaN(time) ? instant : houseWall(time).toISOString().slice(0, 16);
}

export interface CustomerFigures {
  year: string;
  /** Null for whoever may not read orders. */
  stats: CustomerOrders['customerOrderStats'] | null;
  /** Null for whoever may not read documents. */
  issued: IssuedInvoices | null;
}

export function customerFigures({ year, stats, issued }: CustomerFigures, isWide: boolean): LabelledText[] {
  const invoices = issued
    ? [
        {
          label: isWide ? 'Fatture emesse' : 'Fatture',
          value: `${issued.nodes.length}${issued.hasMore ? '+' : ''}`,
        },
      ]
    : [];
  if (!stats) return invoices;
  const { collectedCents, lastOrderAt } = stats;
  const collected = formatEuro(collectedCents);
  return [
    {
      label: isWide ? `Incassato nel ${year}` : `Incassato ${year}`,
      value: isWide ? collected : collected.replace(/,\d\d$/, ''),
    },
    ...invoices,
    {
      label: isWide ? 'Ultimo ordine' : 'Ultimo',
      value: lastOrderAt === null ? '—' : dayLabel(wallClock(lastOrderAt)),
    },
  ];
}

function orderState({ status, remainingCents }: CustomerOrder): string {
  if (status === OrderStatus.Open) return 'aperto';
  if (status === OrderStatus.Canceled) return 'annullato';
  return remainingCents <= 0 ? 'pagato' : 'chiuso';
}

export function customerOrderRow(order: CustomerOrder, tables: Parameters<typeof whereOf>[1]) {
  const created = wallClock(order.createdAt);
  return {
    title: `Ordine ${joined(' · ', order.displayNumber, whereOf(order, tables).title)}`,
    subtitle: joined(' · ', dayLabel(created), created.slice(11), orderState(order)),
    amount: formatEuro(order.totalCents),
    struck: order.status === OrderStatus.Canceled,
  };
}

export const issueLabel = ({ payments }: Pick<CustomerToInvoice, 'payments'>): string =>
  `Emetti fattura · ${ordersText(payments.length)}`;

const LISTED_PAYMENTS = 3;

/** The first orders that wait for their invoice, and how many more there are. */
export function waitingOrders({ payments }: Pick<CustomerToInvoice, 'payments'>) {
  const more = payments.length - LISTED_PAYMENTS;
  return {
    rows: payments.slice(0, LISTED_PAYMENTS).map(({ id, orderNumber, date, grossCents }) => ({
      id,
      text: joined(' · ', joined(' ', 'Ordine', orderNumber), dayLabel(date)),
      amount: formatEuro(grossCents),
    })),
    more: more <= 0 ? null : more === 1 ? 'Altro 1 ordine' : `Altri ${more} ordini`,
  };
}
