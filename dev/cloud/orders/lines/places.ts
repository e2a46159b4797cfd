import type { CloudContext } from '../../context';
import type { CloudState } from '../../state';
import type { OrderLineRecord, OrderRecord } from '../records';
import { isCourse, isTopLevel, linesOf } from './order-lines';

function putInSequence(state: CloudState, sequence: readonly OrderLineRecord[]): void {
  for (const [sortOrder, line] of sequence.entries()) state.orderLines.put({ ...line, sortOrder });
}

/** The named lines change places among themselves; what was removed elsewhere in the meantime is passed over. */
export function reorderItems({ state }: CloudContext, order: OrderRecord, { itemIds }: { itemIds: string[] }): void {
  const places = linesOf(state, order.id).filter(isTopLevel);
  const moving = [...new Set(itemIds)].flatMap((id) => places.filter((line) => line.id === id));
  const isMoving = new Set(moving);
  putInSequence(
    state,
    places.map((line) => (isMoving.has(line) ? moving.shift()! : line)),
  );
}

/** A new line stands last. Where another course follows its own, it moves up to before that one's marker. */
export function placeInCourse(state: CloudState, { id, orderId }: OrderLineRecord, courseItemId: string): void {
  // As it is by now: its options may have taken the place of its price.
  const line = state.orderLines.get(id)!;
  const others = linesOf(state, orderId).filter((other) => isTopLevel(other) && other.id !== id);
  const course = others.findIndex((other) => other.id === courseItemId && isCourse(other));
  const next = others.findIndex((other, index) => index > course && isCourse(other));
  if (course >= 0 && next >= 0) putInSequence(state, others.toSpliced(next, 0, line));
}
