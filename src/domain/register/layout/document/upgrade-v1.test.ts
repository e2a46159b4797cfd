/*
 * Upgrades documents of columns and compares the resulting grid as short texts, one list for each
 * column: first the column's own cell, then the cells inside it. The expected numbers cover both
 * stages, how the 12 columns are shared out and how the 12 rows within each one are. The last
 * cases check which members are carried over and which documents count as old.
 */
import { expect, test } from 'vitest';
import { isRegisterLayoutV1, upgradeRegisterLayoutV1 } from './upgrade-v1';

const menu = { type: 'menu' };
const order = { type: 'order' };
const keypad = { type: 'keypad' };
/**
 * The ids are made up, which works because the upgrade doesn't check them.
 */
const box = (size: string, count: number) => ({
  type: 'buttons',
  size,
  buttons: Array.from({ length: count }, (_, index) => ({ id: `b${index}` })),
});

interface Node {
  type: string;
  id?: string;
  x: number;
  y: number;
  w: number;
  h: number;
  children?: Node[];
}

/** Each column with its content, written "name x,y w×h". */
function upgraded(columns: object[][], rest: object = {}): string[][] {
  const { root } = upgradeRegisterLayoutV1({ columns: columns.map((elements) => ({ elements })), ...rest });
  const cell = ({ id, type, x, y, w, h }: Node) => `${id ?? type} ${x},${y} ${w}×${h}`;
  return (root as { children: Node[] }).children.map((node) => [cell(node), ...(node.children ?? []).map(cell)]);
}

// The keypad column takes 3, and 60 percent of the other 9 is 5.4, so the menu gets 5 and the
// order 4.
test('menu, order and keypad columns become a grid', () => {
  expect(upgraded([[menu], [order], [keypad, box('small', 2)]])).toEqual([
    ['menu 0,0 5×12'],
    ['container 5,0 4×12', 'lines 0,0 12×11', 'table 0,11 3×1', 'total 3,11 6×1', 'send 9,11 3×1'],
    ['container 9,0 3×12', 'keypad 0,0 12×4', 'b0 0,4 12×1', 'b1 0,5 12×1'],
  ]);
});

// The row under the lines and two small buttons take 3 rows. The other 9 are split into 5 for the
// menu and 4 for the lines.
test('elements of one column share the rows that are left', () => {
  expect(upgraded([[menu, order, box('small', 2)]])).toEqual([
    [
      'container 0,0 12×12',
      'menu 0,0 12×5',
      'lines 0,5 12×4',
      'table 0,9 3×1',
      'total 3,9 6×1',
      'send 9,9 3×1',
      'b0 0,10 12×1',
      'b1 0,11 12×1',
    ],
  ]);
  // After the row under the lines, 11 rows are split into 6 and 5, and three large buttons share
  // the 5 as 2, 2 and 1.
  expect(upgraded([[order, box('large', 3)]])[0]!.slice(-3)).toEqual(['b0 0,7 12×2', 'b1 0,9 12×2', 'b2 0,11 12×1']);
});

test('a column with more buttons than rows sets them in pairs', () => {
  const buttons = upgraded([[menu], [box('small', 14)]])[1]!;
  expect(buttons.slice(0, 4)).toEqual(['container 10,0 2×12', 'b0 0,0 6×1', 'b1 6,0 6×1', 'b2 0,1 6×1']);
  expect(buttons.at(-1)).toBe('b13 6,6 6×1');
});

// Under the 4 rows of the keypad, 8 buttons just fit singly. Ten need pairs, 4 + 5 rows, and 21
// need threes, 4 + 7 rows, as pairs would take 15.
test.each([
  { buttons: 8, last: 'b7 0,11 12×1' },
  { buttons: 10, last: 'b9 6,8 6×1' },
  { buttons: 21, last: 'b20 8,10 4×1' },
])('the last of $buttons buttons under a keypad keeps its place', ({ buttons, last }) => {
  expect(upgraded([[menu], [order], [keypad, box('small', buttons)]])[2]!.at(-1)).toBe(last);
});

// Of 12 free columns 75 percent is 9, but the order keeps 4, so the menu stops at 8. Both 62 and
// the text '75' are no known shares and count as 60.
test.each([
  [40, 5],
  [50, 6],
  [55, 7],
  [75, 8],
  [62, 7],
  ['75', 7],
  [undefined, 7],
])('a menu share of %o gives the menu %i columns', (menuShare, columns) => {
  expect(upgraded([[menu], [order]], { menuShare })[0]).toEqual([`menu 0,0 ${columns}×12`]);
});

test('everything else of the document is carried over', () => {
  const appearance = { textSize: { general: 'L' } };
  // Neither column has a readable element, so both go without leaving an empty container.
  expect(upgradeRegisterLayoutV1({ version: 1, columns: ['?', { elements: [] }], menuShare: 60, appearance })).toEqual({
    version: 2,
    root: { children: [] },
    appearance,
  });
});

// A null version is not a missing one, and a `root` that is there, even as null, rules the old
// format out.
test.each([
  [{ columns: [] }, true],
  [{ columns: [], version: 1 }, true],
  [{ columns: [], version: null }, false],
  [{ columns: [], version: 2 }, false],
  [{ columns: [], root: null }, false],
  [{ columns: {} }, false],
])('%j is a layout of columns: %s', (value, expected) => {
  expect(isRegisterLayoutV1(value)).toBe(expected);
});
