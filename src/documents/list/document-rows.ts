import type { InvoiceNode } from '../../api/operations/customers/documents';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { invoiceBadge } from '../../domain/documents/document-badges';
import { joined } from '../../domain/joined';
import { blockedRuleText, documentErrorText } from '../../sync/refusals/document-error-text';
import { dayLabel, deadlineBadge } from '../../ui/kit/text/days';
import { formatEuro } from '../../ui/kit/text/euro';
import { initialsOf } from '../../ui/pages/initials-of';
import type { ListFootProps } from '../../ui/pages/list/list-foot';
import type { ListRowProps } from '../../ui/pages/list/list-row';
import { dateLabel, invoiceCustomerName } from '../document-texts';
import { ordersText } from '../issue-invoice/invoice-selection';
import type { ListedReceipt } from './document-readers';
import type { PagedList } from './use-paged-list';

export interface DocumentRow extends ListRowProps {
  key: string;
}

export const ordersTotalCents = ({ payments }: Pick<CustomerToInvoice, 'payments'>): number =>
  payments.reduce((sum, { grossCents }) => sum + grossCents, 0);

/** Why nothing can be invoiced to a customer from here. */
export function issueBlock({
  missingFiscalData,
  blockedRule,
}: Pick<CustomerToInvoice, 'blockedRule' | 'missingFiscalData'>): string | undefined {
  const rule = missingFiscalData ? 'customer_is_lite' : blockedRule;
  return rule === null ? undefined : blockedRuleText(rule);
}

const earliest = (days: readonly string[]): string | undefined => days.toSorted()[0];

/** On a phone the amount stands under the customer's name, which would be cut off beside it. */
export function toInvoiceListRow(
  entry: CustomerToInvoice,
  today: string,
  openCustomer: (customerId: string) => void,
  isPhone: boolean,
): DocumentRow {
  const { customerId, name, payments } = entry;
  const deadline = earliest(payments.map((payment) => payment.deadline));
  const badge = deadline === undefined ? null : deadlineBadge(deadline, today);
  const since = earliest(payments.map(({ date }) => date));
  const total = formatEuro(ordersTotalCents(entry));
  return {
    key: customerId,
    lead: initialsOf(name),
    leadShape: 'circle',
    title: name,
    badges: badge ? [{ label: badge.text, tone: badge.urgent ? 'danger' : 'warning' }] : [],
    sub: joined(' · ', isPhone ? total : null, ordersText(payments.length), since && `dal ${dayLabel(since)}`),
    right: isPhone ? null : total,
    onPress: () => openCustomer(customerId),
  };
}

export const numberText = (...numbers: (string | null)[]) => numbers.find(Boolean) ?? 'Senza numero';

export function invoiceListRow(invoice: InvoiceNode, openInvoice: (invoiceId: string) => void): DocumentRow {
  const { id, customer, documentNumber, documentDate, status, amountCents } = invoice;
  return {
    key: id,
    lead: 'FT',
    leadTone: 'info',
    title: numberText(documentNumber),
    badges: [invoiceBadge(invoice)],
    sub: joined(' · ', invoiceCustomerName(customer), documentDate && dayLabel(documentDate)),
    right: formatEuro(amountCents),
    struck: status === 'voided',
    onPress: () => openInvoice(id),
  };
}

function voidBadges(voidedAt: string | null, isAsked = false): DocumentRow['badges'] {
  if (voidedAt !== null) return [{ label: 'Annullato', tone: 'danger' }];
  return isAsked ? [{ label: 'Annullo in corso', tone: 'primary' }] : [];
}

export function receiptListRow(
  { customerName, receipt, isVoidAsked }: ListedReceipt,
  openReceipt: (paymentId: string) => void,
): DocumentRow {
  const { id, paymentId, documentNumber, fiscalNumber, createdAt, amountCents, voidedAt } = receipt;
  return {
    key: id,
    lead: 'SC',
    title: numberText(documentNumber, fiscalNumber),
    badges: voidBadges(voidedAt, isVoidAsked),
    sub: joined(' · ', customerName, dateLabel(createdAt)),
    right: formatEuro(amountCents),
    struck: voidedAt !== null,
    onPress: () => openReceipt(paymentId),
  };
}

/** Whether a row says what was searched for. */
export const saysText = ({ title, sub }: Pick<DocumentRow, 'sub' | 'title'>, text: string): boolean =>
  `${title} ${sub ?? ''}`.toLowerCase().includes(text.trim().toLowerCase());

/** The foot that reads on; absent when there is nothing more. */
export const moreOf = ({ hasMore, loadMore, loadingMore, moreError }: PagedList<unknown>): ListFootProps['more'] =>
  hasMore
    ? { onPress: loadMore, loading: loadingMore, error: moreError == null ? null : documentErrorText(moreError) }
    : undefined;
