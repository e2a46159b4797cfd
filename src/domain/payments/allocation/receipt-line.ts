import { vatBreakdownFromGross } from '../../money/vat';
import { toSafeCents } from './safe-cents';

/** Ties identical dishes, and their modifiers, together on the receipt. */
export interface GroupTag {
  groupKey: string;
  groupRole: 'parent' | 'child';
}

/** An order line offered to the allocation. */
export interface AllocationItem extends Partial<GroupTag> {
  id: string;
  description: string;
  quantity: number;
  /** VAT included; negative for a discount. */
  unitPriceCents: bigint;
  /** Basis points: 2200 is 22 %. */
  vatRate: number;
}

/** One line of a payment's fiscal document. */
export interface ReceiptLine extends Partial<GroupTag> {
  description: string;
  quantity: number;
  /** Null on a line that stands for an amount and not for a dish. */
  unitPriceCents: bigint | null;
  /** Basis points: 2200 is 22 %. */
  vatRate: number;
  grossCents: bigint;
  taxableCents: bigint;
  vatCents: bigint;
  /** Set only when the guest paid for this very order line. */
  sourceOrderItemId: string | null;
}

type PlainCents<Value> = Value extends bigint ? number : Value;

/** A receipt line as it is stored, sent and printed: its cents are plain integers. */
export type ReceiptWireLine = { [Field in keyof ReceiptLine]: PlainCents<ReceiptLine[Field]> };

type LineFacts = Pick<
  ReceiptLine,
  'description' | 'quantity' | 'unitPriceCents' | 'vatRate' | 'groupKey' | 'groupRole'
>;

export const taxableOf = (grossCents: bigint, vatRate: number, label = 'grossCents') =>
  BigInt(vatBreakdownFromGross(toSafeCents(label, grossCents), vatRate / 100).netCents);

export function receiptLine(
  facts: LineFacts,
  grossCents: bigint,
  taxableCents: bigint,
  sourceOrderItemId: string | null = null,
): ReceiptLine {
  const { description, quantity, unitPriceCents, vatRate, groupKey, groupRole } = facts;
  return {
    description,
    quantity,
    unitPriceCents,
    vatRate,
    grossCents,
    taxableCents,
    vatCents: grossCents - taxableCents,
    sourceOrderItemId,
    ...(groupKey !== undefined && groupRole !== undefined && { groupKey, groupRole }),
  };
}
