/*
 * Works out which receipt lines a payment covers, or refuses with a reason. The residual by VAT
 * rate is read first and must equal what the caller says was due; only then are the order's items
 * turned into allocation items and split, in bigint cents. The resulting lines become plain
 * numbers and are returned only if they add up to the cents collected. The database is read and
 * never written here, and an error thrown by the allocation ends as a refusal too.
 */
import { paymentLineGroupTags } from '../../domain/order-lines/receipt-groups';
import { linesOf, soldDishes } from '../../domain/order-lines/sold-dish';
import type { ItemPick } from '../../domain/payments/checkout/item-picks';
import { allocatePaymentLines } from '../../domain/payments/allocation/payment-allocation';
import { PaymentAllocationError } from '../../domain/payments/allocation/payment-allocation-error';
import type { AllocationItem, ReceiptLine, ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import type { PaymentMode } from '../../domain/payments/payment-vocabulary';
import type { LocalDb } from '../../store/local-db';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { localResidualByRate, refused, residualAgrees, type Refused } from './local-residual';

export interface AllocationRequest {
  orderId: string;
  mode: PaymentMode;
  amountCents: number;
  /** The dishes paid, for mode "items". */
  items?: readonly ItemPick[];
  /** What was due on the order before this payment. */
  remainingCents: number;
}

export type LocalAllocation = { ok: true; lines: ReceiptWireLine[] } | Refused;

/** What a payment pays for, as its document lists it. */
export function allocateLocalPayment(db: LocalDb, request: AllocationRequest): LocalAllocation {
  const { orderId, mode, amountCents, items: picks = [], remainingCents } = request;
  const residual = localResidualByRate(db, orderId);
  if (!residual.ok) return residual;
  const { residualByRate } = residual;
  if (!residualAgrees(residual, remainingCents)) {
    return refused('il residuo per aliquota di questa cassa non coincide con quello del conto');
  }

  const items = allocationItems(readItems(db, orderId));
  // Null means that the amount decides. An empty list means that a pick was not found, or that
  // mode "items" came without picks; both are refused below.
  const chosen = mode === 'items' ? chosenItems(items, picks) : null;
  if (chosen?.length === 0) return refused('una delle righe scelte non è più su questo conto');
  try {
    // The amount decides for the whole bill too: somebody may have ordered more since a card was charged for it.
    const lines = chosen
      ? allocatePaymentLines(residualByRate, 'items', { items: chosen })
      : allocatePaymentLines(residualByRate, 'custom', { amountCents: BigInt(amountCents), itemizeWith: items });
    const wireLines = lines.map(toWireLine);
    const listedCents = wireLines.reduce((sum, { grossCents }) => sum + grossCents, 0);
    // Lines that list 1200 cents for a payment of 1100 are refused, so a returned list has the
    // same total as the money taken.
    return listedCents === amountCents
      ? { ok: true, lines: wireLines }
      : refused('le righe scelte non valgono più quanto è stato incassato');
  } catch (error) {
    // Only a PaymentAllocationError adds its rule to the reason. Anything else thrown inside the
    // try, such as the RangeError of BigInt for 12.5 cents, gives the bare sentence.
    const rule = error instanceof PaymentAllocationError ? `: ${error.rule}` : '';
    return refused(`la ripartizione dell'incasso non è riuscita${rule}`);
  }
}

/** None when one of them is no longer on the order. */
function chosenItems(items: readonly AllocationItem[], picks: readonly ItemPick[]): AllocationItem[] {
  const chosen = picks.flatMap(({ orderItemId, quantity }) => {
    const item = items.find(({ id }) => id === orderItemId);
    // The picked quantity replaces the ordered one: 1 picked out of 3 is allocated as 1.
    return item ? { ...item, quantity } : [];
  });
  // Two picks of which one is found give an empty list, not a partial one.
  return chosen.length === picks.length ? chosen : [];
}

function allocationItems(items: readonly WorkOrderItem[]): AllocationItem[] {
  // Tags are worked out over all the items at once, before the dishes are flattened into lines,
  // and are looked up by id below.
  const tags = paymentLineGroupTags(items.map((item) => ({ ...item, vatRate: item.vatRateBasisPoints })));
  return soldDishes(items).flatMap((sold) =>
    linesOf(sold).map((item) => {
      // The line that a dish is sold by takes the dish's name and tag but keeps its own id; the
      // others use their own name and tag. An id without a tag adds no fields.
      const isDish = item === sold.soldBy;
      return {
        id: item.id,
        description: isDish ? sold.name : item.name,
        quantity: item.quantity,
        unitPriceCents: BigInt(item.unitPriceCents),
        vatRate: item.vatRateBasisPoints,
        ...tags.get(isDish ? sold.id : item.id),
      };
    }),
  );
}

/** The allocation has checked that every amount fits a plain number. */
const toWireLine = ({ unitPriceCents, grossCents, taxableCents, vatCents, ...line }: ReceiptLine): ReceiptWireLine => ({
  ...line,
  unitPriceCents: unitPriceCents === null ? null : Number(unitPriceCents),
  grossCents: Number(grossCents),
  taxableCents: Number(taxableCents),
  vatCents: Number(vatCents),
});
