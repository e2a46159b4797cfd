import { coverProductOf } from '../../../orders/covers/cover-product';
import type { UserId } from '../../../store/permissions/ids';
import { doMoveOrderFromCounter } from '../../../sync/gestures/order/table-and-covers';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import type { RegisterPage } from '../register-page';
import { soldCover } from './covers';

export async function askForTable(page: RegisterPage): Promise<void> {
  // Before anybody has begun the order, this opens a table and moves nobody.
  const approval = await page.approve(page.state.hasOrder ? { gesture: 'moveOrder' } : null);
  if (approval) page.set({ dialog: { kind: 'table', ...approval } });
}

/** Whoever comes from the counter to a table is counted first, where guests pay a cover. */
export function chooseTable(page: RegisterPage, table: { id: string; name: string }, signer: UserId | null): void {
  const isAtTable = page.state.snapshot.order?.tableId != null;
  if (isAtTable || soldCover(page) === null) seat(page, table.id, 0, signer);
  else page.set({ dialog: { kind: 'seat', table, signer } });
}

/** Moves the order, and counts its guests when there are any to count. */
export function seat(page: RegisterPage, tableId: string, people: number, signer: UserId | null): void {
  page.set({ dialog: null });
  const { db } = page;
  const orderId = page.orderToFill();
  if (orderId === null) return;
  const cover = soldCover(page);
  page.attempt('Non è stato possibile cambiare tavolo: riprova.', () =>
    withSigner(signer, () =>
      doMoveOrderFromCounter(db, { orderId, tableId, people, cover: cover ? coverProductOf(cover) : undefined }),
    ),
  );
}
