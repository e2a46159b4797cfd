import { coverProductOf } from '../../../orders/covers/cover-product';
import { openOrderAt } from '../../../orders/floor/seat-guests';
import { doMoveOrderFromCounter } from '../../../sync/gestures/order/table-and-covers';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import { ruleText } from '../../../sync/refusals/rule-text';
import type { TableMove } from '../register-dialog';
import type { RegisterPage } from '../register-page';
import { soldCover } from './covers';

/** Has the order in front moved to a table that is chosen next. */
export async function changeTable(page: RegisterPage): Promise<void> {
  const move = await page.approve({ gesture: 'moveOrder' });
  if (move) page.ask({ kind: 'table', move });
}

/** Guests are counted as they sit down, where they pay a cover. Those of another table have been. */
export function chooseTable(page: RegisterPage, table: { id: string; name: string }, move: TableMove): void {
  const areCounted = page.state.snapshot.order?.tableId != null;
  if (areCounted || soldCover(page) === null) seat(page, { tableId: table.id, people: 0 }, move);
  else page.ask({ kind: 'seat', table, move });
}

export function seat(page: RegisterPage, seats: { tableId: string; people: number }, { signer }: TableMove): void {
  if (!page.takeAnswer()) return;
  const { db, orderId } = page;
  // Others may have sat down there while these were counted.
  if (openOrderAt(db, page.locationId ?? '', seats.tableId)) return page.blocked(ruleText('table_occupied'));
  const sold = soldCover(page);
  const cover = sold ? coverProductOf(sold) : undefined;
  page.attempt('Non è stato possibile cambiare tavolo', () =>
    withSigner(signer, () => doMoveOrderFromCounter(db, { ...seats, orderId, cover })),
  );
}
