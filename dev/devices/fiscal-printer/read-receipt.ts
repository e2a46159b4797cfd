/*
 * Replays the elements of a receipt in order on one open receipt, adding up items and discounts as
 * they come. Each step checks its own attributes and throws a PrinterError at the first that
 * doesn't fit, so a caller gets either a whole receipt or none. The payment has to be the last
 * step, because it is held against the total reached so far.
 */
import { PrinterError, REFUSED } from './printer-error';
import type { CommandElement } from './read-command';

export interface Receipt {
  items: { description: string; quantity: number; unitPriceCents: number; department: number; amountCents: number }[];
  discounts: { description: string; amountCents: number }[];
  customerFiscalId: string | null;
  lotteryCode: string | null;
  payment: { description: string; type: number; amountCents: number };
  /** What the printer itself makes of the items and discounts. */
  totalCents: number;
}

type Attributes = Record<string, string>;
type OpenReceipt = Omit<Receipt, 'payment'> & { payment: Receipt['payment'] | null };

const DEPARTMENTS = 4;
const FISCAL_IDS: Record<string, RegExp> = { 1060: /^01\d{11}$/, 1061: /^01([A-Z0-9]{16}|\d{11})$/ };

function must(holds: boolean, status: number): asserts holds {
  if (!holds) throw new PrinterError(status);
}

/** "12,50" as 1250; with three decimals, as quantities have them, "0,250" is 250. */
function decimal(text: string | undefined, decimals: number): number {
  must(new RegExp(`^\\d+,\\d{${decimals}}$`).test(text ?? ''), REFUSED.wrongValue);
  return Number(text!.replace(',', ''));
}

/**
 * A quantity comes whole or with exactly three decimals: "2" is 2, "0,250" is 0.25, and "0,25" is
 * refused.
 */
const quantityOf = (text: string | undefined) => (/^\d+$/.test(text ?? '') ? Number(text) : decimal(text, 3) / 1000);

const STEPS: Record<string, (receipt: OpenReceipt, attributes: Attributes) => void> = {
  directIO(receipt, { command = '', data = '' }) {
    must(command in FISCAL_IDS, REFUSED.unknownCommand);
    // Which forms pass depends on the command: 1060 takes eleven digits after the "01", 1061 also
    // sixteen capitals or digits. The "01" is then cut off.
    must(FISCAL_IDS[command]!.test(data), REFUSED.wrongFiscalId);
    receipt.customerFiscalId = data.slice(2);
  },
  printRecItem(receipt, { description = '', quantity, unitPrice, department }) {
    const item = {
      description,
      quantity: quantityOf(quantity),
      unitPriceCents: decimal(unitPrice, 2),
      department: Number(department),
    };
    // A missing department becomes NaN, which fails both comparisons and is refused as well.
    must(item.department >= 1 && item.department <= DEPARTMENTS, REFUSED.unknownCommand);
    must(description !== '' && description.length <= 38, REFUSED.wrongValue);
    // Rounded for each item, before adding: 0,250 at 12,50 is 312.5 cents and counts as 313.
    const amountCents = Math.round(item.quantity * item.unitPriceCents);
    receipt.items.push({ ...item, amountCents });
    receipt.totalCents += amountCents;
  },
  printRecSubtotalAdjustment(receipt, { description = '', amount }) {
    const amountCents = decimal(amount, 2);
    // Measured against what has been added up to here, so the total can't fall below zero; items
    // that follow don't count.
    must(amountCents <= receipt.totalCents, REFUSED.wrongValue);
    receipt.discounts.push({ description, amountCents });
    receipt.totalCents -= amountCents;
  },
  printRecSubtotal() {},
  printRecLotteryID(receipt, { code = '' }) {
    must(/^[A-Z0-9]{8}$/.test(code), REFUSED.wrongValue);
    must(receipt.customerFiscalId === null, REFUSED.sequence);
    receipt.lotteryCode = code;
  },
  printRecTotal(receipt, { description = '', payment, paymentType }) {
    const amountCents = decimal(payment, 2);
    // The rest would stay open, and no receipt ends with something to pay.
    must(amountCents >= receipt.totalCents, REFUSED.wrongValue);
    must(/^[0-6]$/.test(paymentType ?? ''), REFUSED.wrongValue);
    receipt.payment = { description, type: Number(paymentType), amountCents };
  },
};

/** Takes a receipt step by step, as the printer does, and adds it up without asking the till. */
export function readReceipt(elements: readonly CommandElement[]): Receipt {
  // The first and last elements are only the frame.
  const steps = elements.slice(1, -1);
  const framed = elements[0]?.name === 'beginFiscalReceipt' && elements.at(-1)!.name === 'endFiscalReceipt';
  must(framed && steps.length > 0, REFUSED.sequence);
  const receipt: OpenReceipt = {
    items: [],
    discounts: [],
    customerFiscalId: null,
    lotteryCode: null,
    payment: null,
    totalCents: 0,
  };
  for (const { name, attributes } of steps) {
    // Asked before the name is looked up: an unknown step without operator "1" is answered with
    // noOperator, not with sequence.
    must(name === 'directIO' || attributes.operator === '1', REFUSED.noOperator);
    // Own names only, so that something like "toString" isn't taken for a step. Once a payment is
    // there, even a subtotal is refused.
    must(Object.hasOwn(STEPS, name) && receipt.payment === null, REFUSED.sequence);
    STEPS[name]!(receipt, attributes);
  }
  must(receipt.payment !== null && receipt.items.length > 0, REFUSED.sequence);
  return receipt as Receipt;
}
