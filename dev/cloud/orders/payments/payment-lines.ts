import { grossByRate, grossOf, isLive, sharesOf, sumByRate, sumOf } from '../bill';
import type { OrderLineRecord, PaymentLine, PaymentRecord } from '../records';

type Sold = Pick<PaymentLine, 'description' | 'grossCents' | 'quantity' | 'unitPriceCents' | 'vatRate'>;

function taxed(sold: Sold, sourceOrderItemId: string | null = null): PaymentLine {
  const taxableCents = Math.round((sold.grossCents * 10_000) / (10_000 + sold.vatRate));
  return { ...sold, taxableCents, vatCents: sold.grossCents - taxableCents, sourceOrderItemId };
}

/** Where a dish has no price of its own, the option that brings most of it stands for the dish too. */
function describe(line: OrderLineRecord, lines: readonly OrderLineRecord[]): string {
  const dish = lines.find(({ id }) => id === line.parentOrderItemId);
  if (!dish || dish.unitPriceCents !== 0) return line.name;
  const options = lines.filter((other) => other.parentOrderItemId === dish.id && isLive(other));
  const [dearest] = options.toSorted((a, b) => b.unitPriceCents - a.unitPriceCents);
  return line.unitPriceCents > 0 && dearest?.id === line.id ? `${dish.name} ${line.name}` : line.name;
}

const soldAs = (line: OrderLineRecord, lines: readonly OrderLineRecord[]): Sold => ({
  description: describe(line, lines),
  quantity: line.quantity,
  unitPriceCents: line.unitPriceCents,
  vatRate: line.vatBasisPoints,
  grossCents: grossOf(line),
});

/** Pieces that a guest pays for by themselves. */
export const linesOfPieces = (pieces: readonly OrderLineRecord[], lines: readonly OrderLineRecord[]): PaymentLine[] =>
  pieces.map((piece) => taxed(soldAs(piece, lines), piece.id));

/**
 * What an amount pays for: the dishes themselves when it is the whole bill at once, else a part of what is still due
 * at each VAT rate.
 */
export function linesOfAmount(
  amountCents: number,
  lines: readonly OrderLineRecord[],
  earlier: readonly PaymentRecord[],
): PaymentLine[] {
  const paid = sumByRate(earlier.flatMap((payment) => payment.lines).map((line) => [line.vatRate, line.grossCents]));
  const due = [...grossByRate(lines)]
    .map(([rate, cents]) => [rate, cents - (paid.get(rate) ?? 0)] as const)
    .filter(([, cents]) => cents > 0)
    .toSorted(([a], [b]) => a - b);
  const isTheRest = amountCents === sumOf(due.map(([, cents]) => cents));
  if (isTheRest && earlier.length === 0) {
    return lines.filter((line) => isLive(line) && grossOf(line) !== 0).map((line) => taxed(soldAs(line, lines)));
  }
  const description = isTheRest ? 'Pagamento' : 'Pagamento parziale';
  return sharesOf(
    amountCents,
    due.map(([, cents]) => cents),
  )
    .map((grossCents, index) => ({
      description,
      quantity: 1,
      unitPriceCents: null,
      vatRate: due[index]![0],
      grossCents,
    }))
    .filter(({ grossCents }) => grossCents > 0)
    .map((sold) => taxed(sold));
}
