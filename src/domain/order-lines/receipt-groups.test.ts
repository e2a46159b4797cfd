/*
 * Checks the two halves of merging lines on a receipt. The first tags paid items so that equal
 * dishes with equal extras share a group key, and the second turns tagged lines into buckets of
 * positions that print as one.
 */
import { expect, test } from 'vitest';
import { paymentLineGroupTags, paymentLineRenderBuckets, type PaidOrderItem } from './receipt-groups';

const item = (id: string, fields: Partial<PaidOrderItem> = {}): PaidOrderItem => ({
  id,
  parentId: null,
  type: 'standard',
  status: 'new',
  productId: 'margherita',
  name: 'Margherita',
  unitPriceCents: 800,
  quantity: 1,
  vatRate: 1000,
  note: null,
  ...fields,
});
const extraOf = (parentId: string, id: string, fields: Partial<PaidOrderItem> = {}) =>
  item(id, { parentId, productId: 'buffalo', name: 'Bufala', unitPriceCents: 150, ...fields });

test('identical dishes share a tag with their extras, however far the kitchen is', () => {
  const tags = paymentLineGroupTags([
    item('a'),
    extraOf('a', 'a-extra'),
    extraOf('a', 'a-removed', { status: 'deleted' }),
    item('b', { status: 'served', primaryDepartmentIds: ['oven'] }),
    extraOf('b', 'b-extra'),
    item('plain'),
    item('gone', { status: 'deleted' }),
    extraOf('gone', 'gone-extra'),
    item('discount', { type: 'discount' }),
    item('marker', { type: 'course' }),
  ]);
  // The removed extra does not set a apart from b, but the live one sets both apart from the plain
  // dish. An extra whose dish is deleted gets no tag, even though it is live itself.
  expect([...tags.keys()].sort()).toEqual(['a', 'a-extra', 'b', 'b-extra', 'plain']);
  expect(tags.get('a')!.groupRole).toBe('parent');
  expect(tags.get('a-extra')).toEqual({ groupKey: tags.get('a')!.groupKey, groupRole: 'child' });
  expect(tags.get('b')).toEqual(tags.get('a'));
  expect(tags.get('plain')).not.toEqual(tags.get('a'));
});

test('the receipt prints each group once, dishes before extras', () => {
  const line = (description: string, groupKey?: string, groupRole?: 'parent' | 'child') => ({
    description,
    unitPriceCents: 800n as bigint | null,
    vatRate: 1000,
    groupKey,
    groupRole,
  });
  // The pizza group starts at position 0 with an extra, yet its dishes at 2 and 6 come first. The
  // two "Vino" lines have no group and stay separate, and a line without a unit price stands alone
  // despite its tags. The last "Margherita" has another key, so it does not join the first ones.
  expect(
    paymentLineRenderBuckets([
      line('Bufala', 'pizza', 'child'),
      line('Vino'),
      line('Margherita', 'pizza', 'parent'),
      line('Vino'),
      line('Bufala', 'pizza', 'child'),
      line('Rucola', 'pizza', 'child'),
      line('Margherita', 'pizza', 'parent'),
      { ...line('Pagamento', 'pizza', 'parent'), unitPriceCents: null },
      line('Margherita', 'other', 'parent'),
    ]),
  ).toEqual([[2, 6], [0, 4], [5], [1], [3], [7], [8]]);
});
