import { compareText } from '../text-order';
import { isTopLevel, type OrderItemView } from './order-item';

type SequencedLine = Pick<OrderItemView, 'id' | 'parentOrderItemId' | 'sortOrder'>;

/** The order's lines as the till lists them, without modifiers. */
export const topLevelSequence = <Line extends SequencedLine>(lines: readonly Line[]): Line[] =>
  lines.filter(isTopLevel).sort((a, b) => a.sortOrder - b.sortOrder || compareText(a.id, b.id));

export const orderedTopLevelIds = (lines: readonly SequencedLine[]) => topLevelSequence(lines).map((line) => line.id);

export interface Reordering {
  sequence: string[];
  /** The requested ids that took part, in the order requested. */
  mentioned: string[];
  ignored: string[];
}

/** The requested lines share out the places they hold among themselves; every other line stays where it is. */
export function reorderTopLevelLines(lines: readonly SequencedLine[], requestedIds: readonly string[]): Reordering {
  const current = orderedTopLevelIds(lines);
  const topLevel = new Set(current);
  const mentioned = new Set<string>();
  const ignored: string[] = [];
  for (const id of requestedIds) {
    if (topLevel.has(id) && !mentioned.has(id)) mentioned.add(id);
    else ignored.push(id);
  }
  const next = mentioned.values();
  const sequence = current.map((id) => (mentioned.has(id) ? next.next().value! : id));
  return { sequence, mentioned: [...mentioned], ignored };
}

/** The lines to rewrite so that they stand in this sequence. */
export function sortOrderChanges(
  lines: readonly Pick<OrderItemView, 'id' | 'sortOrder'>[],
  sequence: readonly string[],
): { id: string; sortOrder: number }[] {
  const current = new Map(lines.map((line) => [line.id, line.sortOrder]));
  return sequence
    .map((id, sortOrder) => ({ id, sortOrder }))
    .filter(({ id, sortOrder }) => current.has(id) && current.get(id) !== sortOrder);
}
