/*
 * Keeps the receipt that a batch keys in and applies the key commands to it. press finds the first
 * pattern that fits and lets its key change the document in place, with totalCents following each
 * sale and discount. INP TERM picks a field in asked, and the next INP ALFA fills it.
 */
import type { Receipt } from '../fiscal-printer/read-receipt';
import { WecRefusal } from './wec-refusal';

/** What is being keyed in, until a closing command prints it. */
export interface OpenDocument extends Omit<Receipt, 'payment'> {
  /** The field that the next text goes to. */
  asked: 'customerFiscalId' | 'lotteryCode' | null;
}

export const emptyDocument = (): OpenDocument => ({
  items: [],
  discounts: [],
  customerFiscalId: null,
  lotteryCode: null,
  totalCents: 0,
  asked: null,
});

/**
 * Drops the point instead of multiplying: 12.50 becomes 1250. This needs exactly two decimals,
 * which the patterns demand.
 */
const cents = (amount: string) => Number(amount.replace('.', ''));
const FIELDS: Record<string, OpenDocument['asked']> = { 61: 'customerFiscalId', 167: 'lotteryCode' };

type Key = (document: OpenDocument, parts: string[]) => void;

/** The keys of the till's own keyboard, as commands. */
const KEYS: readonly (readonly [RegExp, Key])[] = [
  [
    /^VEND REP=([1-9]\d*), PRE=(\d+\.\d\d)(?:, QTY=(\d+))?, DES='([^']{1,38})'(, OMAGGIO)?$/,
    (document, [department, price = '', quantity = '1', description = '']) => {
      // Quantity counts whole pieces, 1 when QTY is missing: 1.20 times 3 adds 360 cents.
      const item = { description, quantity: Number(quantity), unitPriceCents: cents(price) };
      const amountCents = item.quantity * item.unitPriceCents;
      document.items.push({ ...item, department: Number(department), amountCents });
      document.totalCents += amountCents;
    },
  ],
  [
    /^SCONTO VAL=(\d+\.\d\d)$/,
    (document, [amount = '']) => {
      const amountCents = cents(amount);
      // Checked before anything changes; a discount of exactly the total is allowed.
      if (amountCents > document.totalCents) throw new WecRefusal('sconto oltre il totale');
      document.discounts.push({ description: 'Sconto', amountCents });
      document.totalCents -= amountCents;
    },
  ],
  [/^SUBTOT$/, () => {}],
  [/^INP TERM=(61|167)$/, (document, [field = '']) => void (document.asked = FIELDS[field]!)],
  [
    /^INP ALFA='([A-Z0-9]{8,16})', TERM=(?:49|145)$/,
    (document, [value = '']) => {
      // asked stays set afterwards, so a second text overwrites the first.
      if (!document.asked) throw new WecRefusal('sequenza');
      document[document.asked] = value;
    },
  ],
];

/** False for what is no key of a receipt. */
export function press(document: OpenDocument, command: string): boolean {
  for (const [shape, key] of KEYS) {
    const parts = shape.exec(command);
    if (!parts) continue;
    key(document, parts.slice(1));
    return true;
  }
  // runBatch then looks the command up in its own table.
  return false;
}
