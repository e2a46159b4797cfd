import { linesOf, soldDishes } from '../../domain/order-lines/sold-dish';
import { buildResidualByRate, type Residual } from '../../domain/payments/allocation/residual-by-rate';
import type { LocalDb } from '../../store/local-db';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { readStandingPayments } from '../../store/payments/collected-money';
import { cachedRead } from '../../store/read-cache';

/** Why this till can't make a document; it goes into the log, within a sentence. */
export interface Refused {
  ok: false;
  reason: string;
}

export const refused = (reason: string): Refused => ({ ok: false, reason });

/** The lines that the guests pay for, each dish followed by its modifiers. */
export const liveItems = (items: readonly WorkOrderItem[]): WorkOrderItem[] => soldDishes(items).flatMap(linesOf);

/** What the order has sold at each VAT rate, in the shape that the allocation reads. */
export const soldByRate = (items: readonly WorkOrderItem[]) =>
  liveItems(items).map(({ vatRateBasisPoints, unitPriceCents, quantity }) => ({
    vatRateBasisPoints,
    unitPriceCents: BigInt(unitPriceCents),
    quantity,
  }));

/** What is left to pay at each VAT rate, by the payments that were taken on this till. */
export const localResidualByRate = (db: LocalDb, orderId: string): Residual | Refused =>
  cachedRead(db, `residual:${orderId}`, () => {
    const receipted = [];
    for (const { refusedRule, lines } of readStandingPayments(db, orderId)) {
      if (refusedRule !== null) {
        return refused('un incasso di questo conto è stato rifiutato dal server e aspetta una persona');
      }
      if (lines === null) {
        return refused('un incasso precedente di questo conto non porta la sua ripartizione per aliquota');
      }
      for (const { vatRate, grossCents } of lines) receipted.push({ vatRate, grossCents: BigInt(grossCents) });
    }
    const residual = buildResidualByRate(soldByRate(readItems(db, orderId)), receipted);
    return residual.ok
      ? residual
      : refused(
          "a un'aliquota di questo conto lo sconto supera il lordo: il totale e il residuo incassabile non coincidono",
        );
  });

/** Money taken elsewhere makes more due by this till's count than there is. */
export const residualAgrees = ({ dueCents }: Residual, remainingCents: number): boolean =>
  Number.isSafeInteger(remainingCents) && dueCents === BigInt(remainingCents);
