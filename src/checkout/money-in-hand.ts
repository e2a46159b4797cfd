import { cardTxInFlight } from '../card/card-tx-in-flight';
import { onePerApp } from '../platform/app-memory';
import type { LocalDb } from '../store/local-db';
import { resolveOrderId } from '../store/orders/work-order';
import { Observed } from '../platform/observed';

/**
 * Who holds money, or what it has bought, that is written down nowhere yet, and the order that it pays for: a restart of the
 * app would lose it.
 */
export const moneyInHand = onePerApp(() => new Observed<ReadonlyMap<object, string | null>>(new Map()));

export function noteMoneyInHand(holder: object, isHeld: boolean, orderId: string | null = null): void {
  const holders = new Map(moneyInHand().get());
  if (holders.has(holder) === isHeld) return;
  if (isHeld) holders.set(holder, orderId);
  else holders.delete(holder);
  moneyInHand().set(holders);
}

/** Money is on its way into the till: nothing may take away what sees it to its end. */
export const isMoneyInFlight = (db: LocalDb): boolean => cardTxInFlight(db) || moneyInHand().get().size > 0;

/** Whether somebody else holds money for the order. Its bill doesn't know yet, and whoever took it again would take it twice. */
export const isPaidInHand = (db: LocalDb, orderId: string, except: object): boolean =>
  [...moneyInHand().get()].some(
    ([holder, paidId]) => holder !== except && paidId !== null && (resolveOrderId(db, paidId) ?? paidId) === orderId,
  );
