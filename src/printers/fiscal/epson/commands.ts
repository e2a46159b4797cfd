import { fiscalDescription, formatCentsAsEuro } from '../documents/printed-text';
import type { FiscalPaymentKind, ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { twoDigits, type ConfigDateTime } from '../readings/config-values';

const OPERATOR = 'operator="1"';

const PAYMENT_TYPES: Record<FiscalPaymentKind, number> = {
  cash: 0,
  check: 1,
  card: 2,
  ticket: 3,
  invoice_to_follow: 5,
  multi_use_voucher: 6,
};

const ENTITIES: Record<string, string> = { '&': '&amp;', '"': '&quot;', '<': '&lt;', '>': '&gt;' };

/** A control character, as they get into pasted names, would make the printer refuse the whole document. */
export const escapeAttribute = (text: string): string =>
  // oxlint-disable-next-line no-control-regex
  text.replace(/[&"<>]/g, (sign) => ENTITIES[sign]!).replace(/[\u0000-\u001f\ufffe\uffff]/g, ' ');

const described = (text: string) => escapeAttribute(fiscalDescription(text));
const euro = (cents: number) => formatCentsAsEuro(cents, ',');
const amountOf = (quantity: number) =>
  Number.isInteger(quantity) ? String(quantity) : quantity.toFixed(3).replace('.', ',');

const command = (root: string, elements: readonly string[]) =>
  [`<${root}>`, ...elements.map((element) => `  ${element}`), `</${root}>`].join('\n');

export function receiptCommand(receipt: ReceiptDocument): string {
  const { customerFiscalId, lotteryCode, items, discounts, payment } = receipt;
  const invoiceFollows = payment.kind === 'invoice_to_follow';
  const elements = [`<beginFiscalReceipt ${OPERATOR} />`];
  if (customerFiscalId) {
    const code = customerFiscalId.type === 'vatNumber' ? '1060' : '1061';
    elements.push(directIoElement(code, `01${customerFiscalId.value}`));
  }
  for (const { description, quantity, unitPriceCents, department } of items) {
    elements.push(
      `<printRecItem ${OPERATOR} description="${described(description)}" quantity="${amountOf(quantity)}" unitPrice="${euro(unitPriceCents)}" department="${department}" justification="1" />`,
    );
  }
  for (const { description, amountCents } of discounts) {
    elements.push(
      `<printRecSubtotalAdjustment ${OPERATOR} adjustmentType="1" description="${described(description)}" amount="${euro(amountCents)}" />`,
    );
  }
  if (invoiceFollows) elements.push(`<printRecSubtotal ${OPERATOR}/>`);
  if (lotteryCode !== null) {
    elements.push(`<printRecLotteryID ${OPERATOR} code="${escapeAttribute(lotteryCode)}"/>`);
  }
  elements.push(
    `<printRecTotal ${OPERATOR} description="${described(payment.description)}" payment="${euro(payment.amountCents)}" paymentType="${PAYMENT_TYPES[payment.kind]}" index="${invoiceFollows ? 3 : 1}" justification="2" />`,
    `<endFiscalReceipt ${OPERATOR} />`,
  );
  return command('printerFiscalReceipt', elements);
}

export function voidCommand({ zRepNumber, fiscalNumber, fiscalDate, printerSerialNumber }: VoidRef): string {
  const message = escapeAttribute(`VOID ${zRepNumber} ${fiscalNumber} ${fiscalDate} ${printerSerialNumber}`);
  return command('printerFiscalReceipt', [`<printRecMessage ${OPERATOR} message="${message}" messageType="4" />`]);
}

export const reportCommand = (report: 'printXReport' | 'printZReport'): string =>
  command('printerFiscalReport', [`<${report} ${OPERATOR} />`]);

const printerCommand = (element: string) => command('printerCommand', [element]);

export const OPEN_DRAWER = printerCommand(`<openDrawer ${OPERATOR} />`);
export const QUERY_PRINTER_STATUS = printerCommand(`<queryPrinterStatus ${OPERATOR} statusType="0" />`);
export const QUERY_RT_STATUS = printerCommand(`<queryPrinterStatus ${OPERATOR} statusType="1" />`);

export const GET_DATE = printerCommand('<getDate />');
export const GET_SERIAL_NUMBER = printerCommand(`<getSerialNumber ${OPERATOR} />`);
export const RESTART = printerCommand(
  `<directIO command="4034" data="019800${' '.repeat(58)}" comment="RT restart" />`,
);

export function setDate({ year, month, day, hour, minute }: ConfigDateTime): string {
  const [mm, dd, hh, min] = [month, day, hour, minute].map(twoDigits);
  return printerCommand(`<setDate day="${dd}" month="${mm}" year="${year}" hour="${hh}" minute="${min}" />`);
}

const directIoElement = (code: string, data: string) => `<directIO command="${code}" data="${escapeAttribute(data)}"/>`;

/** A command in the printer's own numbers. */
export const directIo = (code: string, data: string): string => printerCommand(directIoElement(code, data));
