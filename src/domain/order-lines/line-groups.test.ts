import { expect, test } from 'vitest';
import { groupIdenticalLines } from './line-groups';
import { lineIdentityKey, type KeyLine, type KeyModifier } from './line-identity';

const dish = (fields: Partial<KeyLine> = {}): KeyLine => ({
  type: 'standard',
  productId: 'margherita',
  name: 'Margherita',
  unitPriceCents: 800,
  vatRate: 1000,
  quantity: 1,
  ...fields,
});
const extra = (quantity: number, fields: Partial<KeyModifier> = {}): KeyModifier => ({
  productId: 'buffalo',
  name: 'Bufala',
  unitPriceCents: 150,
  quantity,
  ...fields,
});
const keyOf = (line: KeyLine, modifiers: KeyModifier[] = [], courseMarkerId?: string) =>
  lineIdentityKey(line, modifiers, { withCourse: courseMarkerId !== undefined, courseMarkerId });

test.each<[why: string, same: boolean, a: string, b: string]>([
  ['quantity', true, keyOf(dish()), keyOf(dish({ quantity: 2 }))],
  ['blanks around a note', true, keyOf(dish({ note: ' ben cotta ' })), keyOf(dish({ note: 'ben cotta' }))],
  ['a blank note', true, keyOf(dish({ note: '  ' })), keyOf(dish())],
  ['a note', false, keyOf(dish({ note: 'ben cotta' })), keyOf(dish())],
  ['price', false, keyOf(dish({ unitPriceCents: 700 })), keyOf(dish())],
  ['the price as a wide integer', true, keyOf(dish({ unitPriceCents: 800n })), keyOf(dish())],
  ['the name of a product', true, keyOf(dish({ name: 'Regina' })), keyOf(dish())],
  ['the name of a free line', false, keyOf(dish({ productId: null, name: 'A' })), keyOf(dish({ productId: null }))],
  [
    'the order of departments',
    true,
    keyOf(dish({ primaryDepartmentIds: ['bar', 'oven'] })),
    keyOf(dish({ primaryDepartmentIds: ['oven', 'bar'] })),
  ],
  ['the course', false, keyOf(dish(), [], 'm1'), keyOf(dish(), [], 'm2')],
  ['the same extras for each dish', true, keyOf(dish(), [extra(1)]), keyOf(dish({ quantity: 2 }), [extra(2)])],
  ['fewer extras for each dish', false, keyOf(dish(), [extra(1)]), keyOf(dish({ quantity: 2 }), [extra(1)])],
  ['half an extra', true, keyOf(dish({ quantity: 2 }), [extra(1)]), keyOf(dish({ quantity: 4 }), [extra(2)])],
  ['a removed extra', true, keyOf(dish(), [extra(1, { status: 'deleted' })]), keyOf(dish())],
])('%s: same line %s', (_why, same, a, b) => {
  expect(a === b).toBe(same);
});

test('the key is the same text on every till', () => {
  expect(
    lineIdentityKey(dish({ quantity: 2, status: 'new', secondaryDepartmentIds: ['b', 'a'] }), [extra(-1), extra(4)], {
      withCourse: true,
    }),
  ).toBe(
    JSON.stringify([
      'standard',
      'p:margherita',
      '800',
      1000,
      null,
      'new',
      null,
      ['a', 'b'],
      ['course', null],
      ['["p:buffalo","150","-1/2"]', '["p:buffalo","150",2]'],
    ]),
  );
});

test('identical lines merge, discounts and course markers never do', () => {
  const entry = (id: string, type: KeyLine['type'], quantity: number) => ({
    parent: { id, type, quantity },
    children: [extra(quantity)],
  });
  const entries = [
    entry('a', 'standard', 1),
    entry('m1', 'course', 1),
    entry('m2', 'course', 1),
    entry('b', 'standard', 2),
  ];
  const group = (children?: 'each' | 'sum') =>
    groupIdenticalLines(entries, () => 'same', { children }).map((merged) => [
      merged.sourceIds.join(),
      merged.parent.quantity,
      merged.children[0]!.quantity,
    ]);
  expect(group()).toEqual([
    ['a,b', 3, 1],
    ['m1', 1, 1],
    ['m2', 1, 1],
  ]);
  expect(group('sum')[0]).toEqual(['a,b', 3, 3]);
  expect(entries[0]).toEqual(entry('a', 'standard', 1));
});

test('extras are not added to one that was removed', () => {
  const parent = { id: 'a', type: 'standard' as const, quantity: 1 };
  const [group] = groupIdenticalLines(
    [
      { parent, children: [extra(1, { status: 'deleted' }), extra(1)] },
      { parent, children: [extra(1), extra(1, { name: 'Rucola', productId: null })] },
    ],
    () => 'same',
    { children: 'sum' },
  );
  expect(group!.children.map((child) => [child.name, child.quantity])).toEqual([
    ['Bufala', 1],
    ['Bufala', 2],
    ['Rucola', 1],
  ]);
});
