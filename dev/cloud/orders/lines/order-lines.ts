import type { CloudState } from '../../state';
import { isLive } from '../bill';
import type { OrderLineRecord } from '../records';

const byPlace = (a: OrderLineRecord, b: OrderLineRecord) => a.sortOrder - b.sortOrder || (a.id < b.id ? -1 : 1);

export const isTopLevel = ({ parentOrderItemId }: OrderLineRecord) => parentOrderItemId === null;

export const modifiersOf = (lines: readonly OrderLineRecord[], { id }: OrderLineRecord) =>
  lines.filter(({ parentOrderItemId }) => parentOrderItemId === id);

/** Every line of an order as one reads it, the deleted ones too: each dish, then its modifiers. */
export function linesOf(state: CloudState, orderId: string): OrderLineRecord[] {
  const lines = state.orderLines.where('orderId', orderId).toSorted(byPlace);
  return lines.filter(isTopLevel).flatMap((line) => [line, ...modifiersOf(lines, line)]);
}

export const isDish = (line: OrderLineRecord) => isTopLevel(line) && (line.type === 'standard' || line.type === 'free');

export const isCourse = (line: OrderLineRecord) => line.type === 'course' && isLive(line);

/** The dishes between a course's marker and the next one. */
export function dishesOfCourse(lines: readonly OrderLineRecord[], course: OrderLineRecord): OrderLineRecord[] {
  const following = lines.slice(lines.indexOf(course) + 1);
  const next = following.findIndex(isCourse);
  return following.slice(0, next < 0 ? undefined : next).filter((line) => isDish(line) && isLive(line));
}
