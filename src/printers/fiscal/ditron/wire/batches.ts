import { fiscalDescription, formatCentsAsEuro } from '../../documents/printed-text';
import type { FiscalPaymentKind, ReceiptDocument } from '../../documents/receipt-document';
import type { VoidRef } from '../../documents/void-ref';

const PAYMENT_TYPES: Record<FiscalPaymentKind, number> = {
  cash: 1,
  check: 3,
  multi_use_voucher: 4,
  card: 5,
  invoice_to_follow: 13,
  ticket: 14,
};

/** A line end in a pasted name would begin a command of its own, in the middle of the receipt. */
const harmless = (text: string) =>
  // oxlint-disable-next-line no-control-regex
  text.replaceAll("'", '"').replace(/[\u0000-\u001f\u007f]/g, ' ');

/** The only way for a text into a command. */
export const quoted = (text: string): string => `'${harmless(text)}'`;

const euro = (cents: number) => formatCentsAsEuro(cents, '.');
const lottery = (code: string) => ['INP TERM=167', `INP ALFA=${quoted(code)}, TERM=145`];

export function receiptBatch(receipt: ReceiptDocument): string[] {
  const { customerFiscalId, lotteryCode, items, discounts, payment } = receipt;
  return [
    'CLEAR',
    'RESPRN',
    'CHIAVE REG',
    ...(customerFiscalId ? ['INP TERM=61', `INP ALFA=${quoted(customerFiscalId.value)}, TERM=49`] : []),
    ...(lotteryCode === null ? [] : lottery(lotteryCode)),
    ...items.map(saleLine),
    'SUBTOT',
    ...discounts.map(({ amountCents }) => `SCONTO VAL=${euro(amountCents)}`),
    `CHIUS T=${PAYMENT_TYPES[payment.kind]}`,
  ];
}

function saleLine({ description, quantity, unitPriceCents, department }: ReceiptDocument['items'][number]): string {
  // The printer counts whole pieces. Half a kilo is one piece, at the price of half a kilo.
  const [count, priceCents] = Number.isInteger(quantity)
    ? [quantity, unitPriceCents]
    : [1, Math.round(quantity * unitPriceCents)];
  return [
    `VEND REP=${department}, PRE=${euro(priceCents)}`,
    ...(count === 1 ? [] : [`QTY=${count}`]),
    `DES='${fiscalDescription(harmless(description))}'`,
    ...(priceCents <= 0 ? ['OMAGGIO'] : []),
  ].join(', ');
}

export function voidBatch(receipt: VoidRef): string[] {
  const { fiscalNumber, zRepNumber, fiscalDate, printerSerialNumber, lotteryCode } = receipt;
  const date = fiscalDate.slice(0, 4) + fiscalDate.slice(6);
  return [
    'CLEAR',
    'RESPRN',
    'SETP ABORTFILE=SI',
    'CHIAVE REG',
    `DOCANNULLO NUMSCO=${fiscalNumber}, ZNUMBER=${zRepNumber}, DATASCO=${date}, MATR=${quoted(printerSerialNumber)}, AUTOMATICO`,
    ...(lotteryCode ? lottery(lotteryCode) : []),
  ];
}

export const X_REPORT = [
  'RESPRN',
  'SETP ABORTFILE=SI',
  'CHIAVE X',
  'INP TERM=64',
  'INP TERM=64',
  'INP TERM=1',
  'CHIAVE REG',
];

export const Z_REPORT = ['azzgio tipo=2'];
