/*
 * Turns one payment into receipt lines along one of three paths. Chosen dishes are priced by
 * themselves, without a look at the residual. A payment of all that is owed, by mode full or by an
 * equal amount, lists the dishes if they match the residual and otherwise gives one line for each
 * owed rate. A smaller amount is shared over the owed rates. Nothing is remembered between
 * payments, so the caller must pass a residual that already allows for earlier receipts.
 */
import { allocateCents } from '../../money/cents';
import { grossOf } from '../../order-lines/order-item';
import type { PaymentMode } from '../payment-vocabulary';
import { itemizedClosingLines } from './itemized-closing-lines';
import { PaymentAllocationError } from './payment-allocation-error';
import { receiptLine, taxableOf, type AllocationItem, type ReceiptLine } from './receipt-line';
import type { ResidualByRate } from './residual-by-rate';
import { toSafeCents } from './safe-cents';

export interface AllocationOptions {
  /** The chosen lines with the quantity paid now, for mode "items". */
  items?: readonly AllocationItem[];
  /** For the amount modes. */
  amountCents?: bigint;
  /** The order's live lines, so that a payment of the whole bill lists its dishes. */
  itemizeWith?: readonly AllocationItem[];
}

/** The receipt lines of one payment: over all payments of an order each rate receives exactly what it sold. */
export function allocatePaymentLines(
  residualByRate: ResidualByRate,
  mode: PaymentMode,
  { items = [], amountCents = 0n, itemizeWith }: AllocationOptions = {},
): ReceiptLine[] {
  if (mode === 'items') return chosenItemLines(items);

  const residual = totalOf(residualByRate);
  if (mode === 'full') {
    if (residual <= 0n) {
      throw new PaymentAllocationError(
        'mode=full requires a positive total residual (nothing left to pay)',
        'nothing_to_pay',
      );
    }
    return closingLines(residualByRate, itemizeWith);
  }
  // Modes other than items and full all come here; an amount left out defaults to 0 and is
  // refused.
  if (amountCents <= 0n) throw new PaymentAllocationError('amountCents must be > 0', 'invalid_amount');
  if (amountCents > residual) {
    throw new PaymentAllocationError(
      `amountCents (${amountCents}) exceeds the total residual (${residual})`,
      'amount_exceeds_residual',
    );
  }
  // Equality must take the closing path, or a bill settled by amount would be labelled partial and
  // lose its dishes.
  return amountCents === residual
    ? closingLines(residualByRate, itemizeWith)
    : partialLines(residualByRate, amountCents);
}

function chosenItemLines(items: readonly AllocationItem[]): ReceiptLine[] {
  if (items.length === 0) {
    throw new PaymentAllocationError('mode=items requires at least one selected order item', 'no_items');
  }
  return items.map((item) => {
    const grossCents = grossOf(item);
    return receiptLine(item, grossCents, taxableOf(grossCents, item.vatRate), item.id);
  });
}

/**
 * Checks each rate before adding it, as a sum could hide a negative one: -1 and 5 make 4.
 */
function totalOf(residualByRate: ResidualByRate): bigint {
  let total = 0n;
  for (const cents of residualByRate.values()) {
    if (cents < 0n) {
      throw new PaymentAllocationError('residualByRate must never contain a negative amount', 'negative_residual');
    }
    total += cents;
  }
  return total;
}

/**
 * Both missing dishes and a null from itemizedClosingLines, for dishes that don't match, lead to
 * the lines by rate.
 */
const closingLines = (residualByRate: ResidualByRate, itemizeWith: readonly AllocationItem[] | undefined) =>
  (itemizeWith && itemizedClosingLines(residualByRate, itemizeWith)) ??
  owedRates(residualByRate).map(([vatRate, cents]) => amountLine('Pagamento', vatRate, cents));

function partialLines(residualByRate: ResidualByRate, amountCents: bigint): ReceiptLine[] {
  const owed = owedRates(residualByRate);
  const shares = allocateCents(
    toSafeCents('amountCents', amountCents),
    owed.map(([, cents]) => toSafeCents('residualByRate value', cents)),
  );
  // A small amount can leave a rate with no cent, as 10 over 1000 and 1 does; that rate gets no
  // line.
  return owed.flatMap(([vatRate], index) =>
    shares[index]! > 0 ? amountLine('Pagamento parziale', vatRate, BigInt(shares[index]!)) : [],
  );
}

/**
 * The order matters beyond print: on a tie the odd cent goes to the lower rate.
 */
const owedRates = (residualByRate: ResidualByRate) =>
  [...residualByRate].filter(([, cents]) => cents > 0n).sort(([one], [other]) => one - other);

const amountLine = (description: string, vatRate: number, grossCents: bigint) =>
  receiptLine({ description, quantity: 1, unitPriceCents: null, vatRate }, grossCents, taxableOf(grossCents, vatRate));
