import { serverAnswered } from '../../../../api/graphql-executor';
import { AddFreeOrderItemDocument, type ServerOrder } from '../../../../api/operations/orders/orders';
import { allocateCents } from '../../../../domain/money/cents';
import { DIFFERENCE_NAME, isLive } from '../../../../domain/order-lines/order-item';
import { log } from '../../../../platform/log';
import type { WorkOrderItem } from '../../../../store/orders/work-order-item';
import { siblingId } from '../../../cloud-ids/sibling-id';
import type { Sending } from '../../command-sender';
import { refusedRuleOf } from '../refused-rule';
import { vatRateInstead } from './vat-rate-instead';

/** What was sold at a VAT rate, in basis points. */
interface Sold {
  vatRate: number;
  grossCents: number;
}

export interface Difference {
  missingCents: number;
  locationId: string;
  /** What the guests saw when they paid. */
  paidFor: readonly Sold[];
  /** Names the lines, so that one whose answer was lost isn't added twice. */
  key: string;
}

/** What guests have paid beyond the bill comes onto it, at the VAT rates at which the bill has become too low. */
export async function addDifference(
  { sender, db }: Pick<Sending, 'db' | 'sender'>,
  { id: orderId, items }: ServerOrder,
  { missingCents, locationId, paidFor, key }: Difference,
): Promise<void> {
  const rates = missingByRate(paidFor, items);
  // Nothing was sold: the guests get their money back.
  if (rates.size === 0) return;
  const shares = allocateCents(missingCents, [...rates.values()]);
  const taken = new Set(items.map(({ id }) => id));
  for (const [place, vatRate] of [...rates.keys()].entries()) {
    if (shares[place] === 0) continue;
    const id = freeIdFor(key, taken);
    taken.add(id);
    const line = { id, orderId, locationId, name: DIFFERENCE_NAME, unitPriceCents: shares[place]!, quantity: 1 };
    log.warn('sync: il conto è più basso di quanto incassato, si aggiunge la differenza', line);
    const add = (rate: number) =>
      sender.execute(
        AddFreeOrderItemDocument,
        { input: { ...line, vatRate: rate } },
        { headers: { 'x-command-id': id } },
      );
    await add(vatRate).catch((error: unknown) => {
      const isRateGone = serverAnswered(error) && refusedRuleOf(error) === 'free_item_vat_rate_invalid';
      const instead = isRateGone ? vatRateInstead(db, locationId, vatRate, id) : null;
      if (instead === null) throw error;
      return add(instead);
    });
  }
}

export const soldLines = (lines: readonly WorkOrderItem[]): Sold[] =>
  lines.filter(isLive).map((line) => ({
    vatRate: line.vatRateBasisPoints,
    grossCents: line.unitPriceCents * line.quantity,
  }));

function missingByRate(paidFor: readonly Sold[], items: ServerOrder['items']): Map<number, number> {
  const paid = new Map<number, number>();
  for (const { vatRate, grossCents } of paidFor) paid.set(vatRate, (paid.get(vatRate) ?? 0) + grossCents);
  const missing = new Map(paid);
  for (const line of items.flatMap(({ modifiers, ...dish }) => [dish, ...modifiers]).filter(isLive)) {
    const vatRate = line.vatRate * 100;
    if (missing.has(vatRate)) missing.set(vatRate, missing.get(vatRate)! - line.unitPriceCents * line.quantity);
  }
  const positive = (rates: Map<number, number>) => new Map([...rates].filter(([, cents]) => cents > 0));
  return positive(missing).size > 0 ? positive(missing) : positive(paid);
}

/** The same until the bill shows the line. */
function freeIdFor(key: string, taken: ReadonlySet<string>): string {
  for (let place = 1; place < 16; place++) {
    const id = siblingId(key, place);
    if (!taken.has(id)) return id;
  }
  return siblingId(key, 0);
}
