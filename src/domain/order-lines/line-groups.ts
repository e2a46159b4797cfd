import { isSameModifier, type KeyModifier } from './line-identity';
import type { OrderItemType } from './order-item';

interface GroupParent {
  id: string;
  type: OrderItemType;
  quantity: number;
}

export interface LineEntry<Parent, Child> {
  parent: Parent;
  children: readonly Child[];
}

export interface LineGroup<Parent, Child> {
  /** The first of the merged lines, with the quantity of them all. */
  parent: Parent;
  children: Child[];
  sourceIds: string[];
}

export const standsAlone = (type: OrderItemType) => type === 'discount' || type === 'course';

/**
 * Merges lines that share a key, in the order of their first ones. The modifiers stay those of the first line ("each"),
 * or are added up over the group ("sum").
 */
export function groupIdenticalLines<Parent extends GroupParent, Child extends KeyModifier>(
  entries: readonly LineEntry<Parent, Child>[],
  keyOf: (entry: LineEntry<Parent, Child>) => string,
  { children: mode = 'each' }: { children?: 'each' | 'sum' } = {},
): LineGroup<Parent, Child>[] {
  const groups: LineGroup<Parent, Child>[] = [];
  const byKey = new Map<string, LineGroup<Parent, Child>>();
  for (const entry of entries) {
    const key = standsAlone(entry.parent.type) ? null : keyOf(entry);
    const group = key === null ? undefined : byKey.get(key);
    if (group) {
      group.parent.quantity += entry.parent.quantity;
      group.sourceIds.push(entry.parent.id);
      if (mode === 'sum') addModifiers(group.children, entry.children);
      continue;
    }
    const started: LineGroup<Parent, Child> = {
      parent: { ...entry.parent },
      children: entry.children.map((child) => ({ ...child })),
      sourceIds: [entry.parent.id],
    };
    groups.push(started);
    if (key !== null) byKey.set(key, started);
  }
  return groups;
}

function addModifiers<Child extends KeyModifier>(sum: Child[], added: readonly Child[]): void {
  for (const child of added) {
    if (child.status === 'deleted') continue;
    // A removed modifier stays among the first line's: what is added to it would vanish.
    const match = sum.find((other) => other.status !== 'deleted' && isSameModifier(other, child));
    if (match) match.quantity += child.quantity;
    else sum.push({ ...child });
  }
}
