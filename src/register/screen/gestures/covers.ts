import { coverProductOf } from '../../../orders/covers/cover-product';
import { coversChange } from '../../../orders/covers/covers-change';
import { readCover } from '../../../store/catalogue/readers/menus';
import { readItems } from '../../../store/orders/work-order-item';
import { paidItemQuantitiesOf } from '../../../store/payments/payment-history';
import { liveCoverOf } from '../../../sync/gestures/order/cover-line';
import { doSetOrderPeople } from '../../../sync/gestures/order/table-and-covers';
import type { RegisterPage } from '../register-page';

export const soldCover = ({ db, locationId }: RegisterPage) => (locationId === null ? null : readCover(db, locationId));

const coversOf = ({ db, orderId }: RegisterPage): number => liveCoverOf(readItems(db, orderId))?.quantity ?? 0;

export const askCovers = (page: RegisterPage): void => page.ask({ kind: 'covers', people: coversOf(page) });

const CHANGED_ELSEWHERE = 'Un’altra cassa ha appena cambiato i coperti: guarda quanti sono adesso.';

/** Sets how many guests the order is for, in place of as many as the question showed. */
export function confirmCovers(page: RegisterPage, asked: number, wanted: number): void {
  page.closeDialog();
  if (wanted === asked) return;
  if (coversOf(page) !== asked) return page.blocked(CHANGED_ELSEWHERE);
  const { db, orderId } = page;
  const line = liveCoverOf(readItems(db, orderId));
  const paid = line ? (paidItemQuantitiesOf(db, orderId).get(line.id) ?? 0) : 0;
  const change = coversChange({ current: line?.quantity ?? 0, wanted, paid });
  if (change === 'unchanged') return;
  if (change === 'below_paid') return page.blocked('Alcuni coperti sono già stati pagati: non si possono togliere.');
  const cover = soldCover(page);
  page.attempt('Non è stato possibile cambiare i coperti', () =>
    doSetOrderPeople(db, { orderId, people: wanted, cover: cover ? coverProductOf(cover) : undefined }),
  );
}
