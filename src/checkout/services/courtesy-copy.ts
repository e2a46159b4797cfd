import type { ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import { log } from '../../platform/log';
import type { SkippedPreBillCause } from '../../print/pre-bills/pre-bill-alert';
import type { PrintAnswer } from '../../print/sheets/copy-printing';
import type { CopyCustomer, CopyInvoiceLine, CopyLine, CourtesyCopyRequest } from '../../printers/copies/copy-request';
import { readEmitterHeader } from '../../store/catalogue/readers/receipts';
import { readCustomer } from '../../store/customers/customers';
import { DiskError } from '../../store/db/disk-error';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { moneyOf } from '../../store/payments/collected-money';
import { readKnownLocations, readLocationEmail } from '../../store/settings/session-identity';
import { goesIntoDrawer, openTillDrawer } from './cash-drawer';
import type { CheckoutTill } from './checkout-till';
import { orderCopyLines, orderVatCents } from './order-copy-lines';
import type { PreparedPayment } from './prepared-payment';
import { readSelectedTerminal } from './selected-terminal';

/** Throws when the sheet didn't come out. */
export function printPreBill(till: CheckoutTill, orderId: string): void {
  const { db, locationId } = till;
  openTillDrawer(till);
  const { collectedCents, settledCents } = moneyOf(db, orderId);
  const answer = till.printing.printCopy({
    kind: 'prebill',
    subjectId: orderId,
    at: till.now().toISOString(),
    ...headOf(till),
    ...footOf(till),
    lines: orderCopyLines(db, locationId, orderId),
    totalCents: orderTotals(db, orderId).totalCents,
    paidCents: collectedCents,
    invoicedLaterCents: settledCents - collectedCents,
    serverPaymentId: null,
    vatCents: orderVatCents(db, orderId),
    cashDrawer: true,
  });
  if (answer.status === 'skipped') throw new Error(`Il preconto non è stato stampato: ${answer.reason}.`);
}

/** The copy that the guest takes along. With a delivery note it is a pre-bill, and the only paper they get. */
export function printCopyOfPayment(till: CheckoutTill, payment: PreparedPayment): void {
  if (payment.copy === false) return;
  const { idempotencyKey: key, deliveryNote } = payment.input;
  const { printing } = till;
  let answer: PrintAnswer;
  try {
    answer = printing.printCopy(copyOfPayment(till, payment));
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('incasso: copia di cortesia non chiesta', key, error);
    if (deliveryNote) printing.noteSkippedPreBill('not_ready');
    return;
  }
  if (answer.status !== 'skipped') return;
  log.info('incasso: copia di cortesia non prodotta', key, answer.reason);
  if (deliveryNote) printing.noteSkippedPreBill(skippedPreBillCause(till));
}

function skippedPreBillCause({ printing }: CheckoutTill): SkippedPreBillCause {
  const route = printing.copyRoute('prebill');
  return route.ok || route.missing === null ? 'not_ready' : `no_${route.missing}`;
}

function copyOfPayment(till: CheckoutTill, payment: PreparedPayment): CourtesyCopyRequest {
  const { input, amountCents, card, at, allocation } = payment;
  const lines = allocation.ok ? allocation.lines : null;
  if (!allocation.ok) log.info('incasso: copia senza ripartizione', input.idempotencyKey, allocation.reason);
  const copy = {
    subjectId: input.idempotencyKey,
    at,
    ...headOf(till),
    lines: linesOfPayment(till, payment),
    totalCents: amountCents,
    serverPaymentId: input.id ?? null,
    cardAuthCode: card?.authCode ?? null,
    ...(input.deliveryNote && { deliveryNote: true as const }),
    ...(goesIntoDrawer(input.method) && { cashDrawer: true as const }),
  };
  if (payment.document === 'invoice') {
    const customer = copyCustomerOf(till, input.customerId);
    return { ...copy, kind: 'invoice_copy', invoiceLines: lines && lines.map(toInvoiceLine), customer };
  }
  const receipt = { ...copy, ...footOf(till), vatCents: lines && sumOfVat(lines) };
  return input.deliveryNote
    ? { ...receipt, kind: 'prebill' }
    : { ...receipt, kind: 'receipt_copy', paymentMethod: input.method };
}

/** The dishes stand on the copy of a payment that paid for all of them. */
function linesOfPayment({ db, locationId }: CheckoutTill, { input, amountCents }: PreparedPayment): CopyLine[] {
  const { orderId } = input;
  if (amountCents === orderTotals(db, orderId).totalCents) return orderCopyLines(db, locationId, orderId);
  const isLast = readOrder(db, orderId)?.status === 'closed';
  return [{ description: isLast ? 'Pagamento' : 'Pagamento parziale', quantity: 1, grossCents: amountCents }];
}

const headOf = ({ db, locationId }: CheckoutTill) => ({
  locationName: readKnownLocations(db).find(({ id }) => id === locationId)?.name ?? '',
  emitter: readEmitterHeader(db, locationId),
});

const footOf = ({ db, locationId }: CheckoutTill) => ({
  locationEmail: readLocationEmail(db, locationId),
  terminalName: readSelectedTerminal(db, locationId)?.name ?? null,
});

const toInvoiceLine = (line: ReceiptWireLine): CopyInvoiceLine => ({
  description: line.description,
  quantity: line.quantity,
  vatRate: line.vatRate,
  grossCents: line.grossCents,
  taxableCents: line.taxableCents,
  vatCents: line.vatCents,
});

const sumOfVat = (lines: readonly ReceiptWireLine[]) => lines.reduce((sum, { vatCents }) => sum + vatCents, 0);

function copyCustomerOf({ db, locationId }: CheckoutTill, customerId: string | undefined): CopyCustomer | null {
  const customer = customerId === undefined ? null : readCustomer(db, locationId, customerId);
  return (
    customer && {
      companyName: customer.companyName,
      firstName: customer.firstName,
      lastName: customer.lastName,
      legalStreet: customer.legalStreet,
      legalHouseNumber: customer.legalHouseNumber,
      legalPostalCode: customer.legalPostalCode,
      legalCity: customer.legalCity,
      legalProvince: customer.legalProvince,
      vatNumber: customer.vatNumber,
      fiscalCode: customer.fiscalCode,
      sdiRecipientCode: customer.sdiRecipientCode,
      pecEmail: customer.pecEmail,
    }
  );
}
