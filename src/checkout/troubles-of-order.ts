import { troubleText, type Trouble } from '../domain/troubles/trouble';
import { troubleBoard } from '../links/troubles/trouble-board';
import type { LocalDb } from '../store/local-db';
import { resolveOrderId } from '../store/orders/work-order';

/** The cloud may have renamed the order since the trouble was told. */
export const troublesOfOrder = (db: LocalDb, troubles: readonly Trouble[], orderId: string): Trouble[] =>
  troubles.filter((trouble) => trouble.orderId && (resolveOrderId(db, trouble.orderId) ?? trouble.orderId) === orderId);

/** What the guests may have paid at another device; null when nobody has heard of anything. */
export function paidElsewhereNotice(db: LocalDb, orderId: string): string | null {
  const { known, here } = troubleBoard().get();
  const elsewhere = known.filter((trouble) => trouble.kind === 'payment' && !here.includes(trouble));
  return troublesOfOrder(db, elsewhere, orderId).map(troubleText).join(' ') || null;
}
