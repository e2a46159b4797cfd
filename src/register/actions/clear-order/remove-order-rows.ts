import type { AuthorizeRequest } from '../../../accounts/authorize/authorize';
import { approvalOf, removalIsProtected } from '../../../accounts/authorize/protected-changes';
import { isLive, type OrderItemType } from '../../../domain/order-lines/order-item';
import { takenOffNotice } from '../../../orders/on-sheet';
import type { LocalDb } from '../../../store/local-db';
import { resolveOrderId } from '../../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { paidRuleOf } from '../../../store/payments/paid-lines';
import type { UserId } from '../../../store/permissions/ids';
import { currentLineId } from '../../../sync/cloud-ids/line-renames';
import { isShownInRegister } from '../../../sync/gestures/lines/register-lines';
import { doRemoveOrderItem } from '../../../sync/gestures/lines/remove-item';
import { withSigner } from '../../../sync/outbox/queue/enqueue';

/**
 * Finds who answers for a gesture; nobody has to for one that isn't protected, given as null. Answers null when the
 * gesture must not happen, which is also so when another order has come to the front meanwhile.
 */
export type Approve = (request: AuthorizeRequest | null) => Promise<{ signer: UserId | null } | null>;

export type RowRemovalOutcome =
  /** With what the operator has to know. */
  { kind: 'done'; notice?: string } | { kind: 'cancelled' } | { kind: 'failed'; error: unknown };

/** A dish can't go while a discount leans on it. */
const GO_FIRST: readonly OrderItemType[] = ['discount', 'course'];
const turnOf = ({ type }: WorkOrderItem) => (GO_FIRST.includes(type) ? GO_FIRST.indexOf(type) : GO_FIRST.length);

/** The order as the register lists it, without the modifiers. */
export const liveTopLevelRows = (db: LocalDb, orderId: string): WorkOrderItem[] =>
  readItems(db, orderId).filter((row) => row.parentId === null && isLive(row) && isShownInRegister(row));

/** The rule by which the cloud would refuse to take a row off; null when it can go. */
export const removalRule = (db: LocalDb, row: WorkOrderItem): string | null =>
  row.type === 'delivery_fee' ? 'delivery_fee_not_removable' : paidRuleOf(db, row);

/** Takes rows off the order one by one. The first that can't go ends it, and those before it stay off. */
export async function removeOrderRows(
  db: LocalDb,
  { orderId, itemIds }: { orderId: string; itemIds: readonly string[] },
  approve: Approve,
): Promise<RowRemovalOutcome> {
  const idNow = () => resolveOrderId(db, orderId) ?? orderId;
  const rowsNow = () => {
    const ids = itemIds.map(currentLineId);
    return liveTopLevelRows(db, idNow()).filter(({ id }) => ids.includes(id));
  };
  const sent = rowsNow().filter(({ status }) => removalIsProtected(status));
  const approval = await approve(approvalOf('removeFired', sent));
  if (!approval) return { kind: 'cancelled' };
  try {
    // Read again: a row that has gone while somebody was looked for needs no removing.
    const rows = rowsNow().sort((one, other) => turnOf(one) - turnOf(other));
    for (const { id: itemId } of rows) {
      withSigner(approval.signer, () => doRemoveOrderItem(db, { orderId: idNow(), itemId }));
    }
    return { kind: 'done', notice: takenOffNotice(db, rows) };
  } catch (error) {
    return { kind: 'failed', error };
  }
}
