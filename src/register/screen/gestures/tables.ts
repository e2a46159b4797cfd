import { coverProductOf } from '../../../orders/covers/cover-product';
import { createOrderFor } from '../../../orders/create-order-for';
import { doMoveOrderFromCounter } from '../../../sync/gestures/order/table-and-covers';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import type { TableMove } from '../register-dialog';
import type { RegisterPage } from '../register-page';
import { soldCover } from './covers';

/** Has the order in front moved to a table that is chosen next. */
export async function changeTable(page: RegisterPage): Promise<void> {
  const move = await page.approve({ gesture: 'moveOrder' });
  if (move) page.set({ dialog: { kind: 'table', move } });
}

/** Guests are counted as they sit down, where they pay a cover. Those of another table have been. */
export function chooseTable(page: RegisterPage, table: { id: string; name: string }, move: TableMove | null): void {
  const areCounted = move !== null && page.state.snapshot.order?.tableId != null;
  if (areCounted || soldCover(page) === null) seat(page, { tableId: table.id, people: 0 }, move);
  else page.set({ dialog: { kind: 'seat', table, move } });
}

interface Seats {
  tableId: string;
  people: number;
}

/** Seats the guests of the order in front, or new ones on an order of their own. */
export function seat(page: RegisterPage, seats: Seats, move: TableMove | null): void {
  if (!page.takeAnswer()) return;
  if (move) moveOrder(page, seats, move);
  else openTable(page, seats);
}

function moveOrder(page: RegisterPage, seats: Seats, { signer }: TableMove): void {
  const { db, orderId } = page;
  const sold = soldCover(page);
  const cover = sold ? coverProductOf(sold) : undefined;
  page.attempt('Non è stato possibile cambiare tavolo: riprova.', () =>
    withSigner(signer, () => doMoveOrderFromCounter(db, { ...seats, orderId, cover })),
  );
}

function openTable(page: RegisterPage, seats: Seats): void {
  const { db, locationId } = page;
  if (locationId === null || !page.mayWrite()) return;
  let orderId = '';
  const opened = page.attempt('Non è stato possibile aprire il tavolo: riprova.', () => {
    orderId = createOrderFor(db, { ...seats, locationId });
  });
  if (opened) page.visit(orderId);
}
