import type { GroupTag, ReceiptLine, ReceiptWireLine } from '../payments/allocation/receipt-line';
import { standsAlone } from './line-groups';
import { lineIdentityKey, type KeyLine } from './line-identity';
import { isLive, type OrderItemStatus } from './order-item';

export interface PaidOrderItem extends KeyLine {
  id: string;
  parentId: string | null;
  status: OrderItemStatus;
}

/** Ties identical dishes of an order together, each with its live modifiers, so that the receipt can merge them. */
export function paymentLineGroupTags(items: readonly PaidOrderItem[]): Map<string, GroupTag> {
  const live = items.filter(isLive);
  const modifiersByDish = new Map<string, PaidOrderItem[]>();
  for (const item of live) {
    if (item.parentId === null) continue;
    const siblings = modifiersByDish.get(item.parentId);
    if (siblings) siblings.push(item);
    else modifiersByDish.set(item.parentId, [item]);
  }

  const tags = new Map<string, GroupTag>();
  for (const dish of live) {
    if (dish.parentId !== null || standsAlone(dish.type)) continue;
    const modifiers = modifiersByDish.get(dish.id) ?? [];
    const groupKey = receiptKey(dish, modifiers);
    tags.set(dish.id, { groupKey, groupRole: 'parent' });
    for (const modifier of modifiers) tags.set(modifier.id, { groupKey, groupRole: 'child' });
  }
  return tags;
}

/** On a receipt it makes no difference how far the kitchen has come with a dish, or which one cooks it. */
const receiptKey = (dish: PaidOrderItem, modifiers: readonly PaidOrderItem[]) =>
  lineIdentityKey(
    { ...dish, status: undefined, primaryDepartmentIds: undefined, secondaryDepartmentIds: undefined },
    modifiers,
    { withCourse: false },
  );

type TaggedLine = Pick<
  ReceiptLine | ReceiptWireLine,
  'description' | 'unitPriceCents' | 'vatRate' | 'groupKey' | 'groupRole'
>;

interface Bucket {
  /** Where the group begins that the bucket belongs to. */
  groupStart: number;
  ofModifiers: boolean;
  positions: number[];
}

/** Buckets of positions in `lines`; the lines of a bucket print as one. A group's dishes come before their modifiers. */
export function paymentLineRenderBuckets(lines: readonly TaggedLine[]): number[][] {
  const groupStarts = new Map<string, number>();
  const buckets = new Map<string | number, Bucket>();
  lines.forEach(({ description, unitPriceCents, vatRate, groupKey, groupRole }, position) => {
    if (groupKey === undefined || groupRole === undefined || unitPriceCents === null) {
      buckets.set(position, { groupStart: position, ofModifiers: false, positions: [position] });
      return;
    }
    const groupStart = groupStarts.get(groupKey) ?? position;
    groupStarts.set(groupKey, groupStart);
    const key = JSON.stringify([groupKey, groupRole, description, String(unitPriceCents), vatRate]);
    const bucket = buckets.get(key);
    if (bucket) bucket.positions.push(position);
    else buckets.set(key, { groupStart, ofModifiers: groupRole === 'child', positions: [position] });
  });
  return [...buckets.values()]
    .sort((a, b) => a.groupStart - b.groupStart || Number(a.ofModifiers) - Number(b.ofModifiers))
    .map((bucket) => bucket.positions);
}
