import { fiscalDescription } from '../documents/printed-text';
import type { FiscalPaymentKind, ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { digits, serialText, textField } from './serial-text';

const PAYMENT_METHODS: Record<FiscalPaymentKind, string> = {
  cash: '01',
  check: '02',
  card: '03',
  ticket: '05',
  invoice_to_follow: '51',
  multi_use_voucher: '53',
};

export const LOTTERY_CODE = '3019';
export const CLOSE_RECEIPT = '3011';
export const CUT_RECEIPT = '3013';
export const CANCEL_OPEN_RECEIPT = '330180000000000010000000000000';
export const RESET_DOCUMENT = '71010';
export const X_REPORT = '2003';
export const Z_REPORT = '20020';

interface Line {
  description: string;
  /** In thousandths. */
  quantity: number;
  department: number;
  amountCents: number;
}

const line = (kind: 1 | 3, { description, quantity, department, amountCents }: Line) => {
  const text = textField(serialText(fiscalDescription(description), 44));
  return `3301${kind}${digits(quantity, 9)}${digits(department, 3)}${text}${digits(amountCents, 9)}00`;
};

/** Everything up to the payment. Nothing is issued before the receipt is closed. */
export function receiptCommands(receipt: ReceiptDocument): string[] {
  const { lotteryCode, items, discounts, customerFiscalId, payment } = receipt;
  const lastDepartment = items.at(-1)?.department ?? 1;
  return [
    ...(lotteryCode === null ? [] : [`${LOTTERY_CODE}${textField(serialText(lotteryCode, 16))}`]),
    ...items.map(({ unitPriceCents, ...item }) =>
      line(1, { ...item, quantity: item.quantity * 1000, amountCents: unitPriceCents }),
    ),
    // Each department gives back what was taken off its own dishes.
    ...discounts.flatMap(({ description, parts }) =>
      parts.map(({ department, amountCents }) =>
        line(3, { description, quantity: 0, department: department ?? lastDepartment, amountCents }),
      ),
    ),
    ...(customerFiscalId ? [`3010B${textField(serialText(customerFiscalId.value, 16))}`] : []),
    paymentCommand(payment),
  ];
}

function paymentCommand({ kind, description, amountCents }: ReceiptDocument['payment']): string {
  const ticketCount = kind === 'ticket' ? '01' : '00';
  return `3007${PAYMENT_METHODS[kind]}${ticketCount}${textField(serialText(description, 22))}${digits(amountCents, 9)}`;
}

const VOID_MODES = { check: '8', print: '1' };

/** "check" only asks whether the document can be voided. */
export function voidCommand(receipt: VoidRef, mode: keyof typeof VOID_MODES): string {
  const { zRepNumber, fiscalNumber, fiscalDate } = receipt;
  const date = fiscalDate.slice(0, 4) + fiscalDate.slice(6);
  return `7101A${digits(zRepNumber, 4)}${digits(fiscalNumber, 4)}${date}${VOID_MODES[mode]}`;
}

const VOID_REFUSALS: Record<string, string | null> = {
  0: 'Documento da annullare non trovato sulla stampante.',
  1: null,
  2: 'La stampante non permette questo annullo.',
};

/** Null when the printer agrees to the void. */
export function voidRefusal(answer: string): string | null {
  const refusal = VOID_REFUSALS[answer[4] ?? ''];
  return refusal === undefined ? `Risposta inattesa della stampante all’annullo (${answer}).` : refusal;
}
