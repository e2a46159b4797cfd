/*
 * Known cells go in, and the cells that come out are compared. The grid cases run through
 * `cellsWithCoupon`, which wraps containers in a version 2 document and reads each container's
 * buttons back. The other cases call the two functions directly, to see what is handed back as the
 * same object and how a drawn or a derived phone layout is completed. The order of cells counts,
 * because the coupon is appended last in its list.
 */
import { expect, test } from 'vitest';
import { withCouponButton, withCouponInNarrow } from './coupon-button';
import { parseRegisterLayoutTolerant } from './parse-layout';

type Cell = [id: string, x: number, y: number, w: number, h: number];

const button = ([id, x, y, w, h]: Cell) => ({ type: 'button', id, x, y, w, h });
const container = (x: number, w: number, h: number, cells: Cell[]) => ({
  type: 'container',
  x,
  y: 0,
  w,
  h,
  children: cells.map(button),
});
const layout = (...children: object[]) => ({ version: 2, root: { children } });

/** The cells of each container after the coupon has found its place. */
function cellsWithCoupon(...containers: object[]): Cell[][] {
  const { root } = withCouponButton({ version: 2, root: { children: containers } }) as {
    root: { children: ReturnType<typeof container>[] };
  };
  return root.children.map(({ children }) => children.map(({ id, x, y, w, h }) => [id, x, y, w, h]));
}

// In the list of one row the coupon is tried at x 0 and 1, where it hits the discount, and lands
// at x 2. In the second no cell 12 wide is free, so `cash` gives up its top row, going from y 2, h
// 2 to y 3, h 1, and `note` moves from row 1 to row 2.
test.each<[string, number, Cell[], Cell[]]>([
  [
    'beside the discount',
    1,
    [['mode_discount', 0, 0, 2, 1]],
    [
      ['mode_discount', 0, 0, 2, 1],
      ['coupon', 2, 0, 2, 1],
    ],
  ],
  [
    'under it, in a row taken from the first tall button',
    4,
    [
      ['mode_discount', 0, 0, 12, 1],
      ['note', 0, 1, 12, 1],
      ['cash', 0, 2, 12, 2],
    ],
    [
      ['mode_discount', 0, 0, 12, 1],
      ['note', 0, 2, 12, 1],
      ['cash', 0, 3, 12, 1],
      ['coupon', 0, 1, 12, 1],
    ],
  ],
])('the coupon goes %s', (_, rows, before, after) => {
  expect(cellsWithCoupon(container(0, 6, rows, before))).toEqual([after]);
});

// In the second list the coupon would need row 1, which sends `note` to row 2 at its full width of
// 12. There `search` holds columns 6 to 11, so the whole squeeze is given up.
test.each<[string, number, Cell[]]>([
  [
    'no button below can give a row',
    2,
    [
      ['mode_discount', 0, 0, 12, 1],
      ['note', 0, 1, 12, 1],
    ],
  ],
  [
    'a wide button would be pushed into its neighbour',
    4,
    [
      ['mode_discount', 0, 0, 6, 1],
      ['note', 0, 1, 12, 1],
      ['cash', 0, 2, 6, 2],
      ['card', 6, 0, 6, 1],
      ['search', 6, 2, 6, 2],
    ],
  ],
])('when %s, the next container with room takes it', (_, rows, cells) => {
  const [crowded, roomy] = cellsWithCoupon(container(0, 6, rows, cells), container(6, 6, 2, [['scan', 0, 0, 4, 2]]));
  expect(crowded).toEqual(cells);
  expect(roomy!.at(-1)).toEqual(['coupon', 4, 0, 4, 2]);
});

test('a container that reaches past the grid takes no coupon', () => {
  // A search row by row through 1e12 rows would practically never end, so this container has to be
  // left out before a cell is tried.
  const endless = container(0, 13, 1e12, [['mode_discount', 0, 0, 13, 1]]);
  const [, sound] = cellsWithCoupon(endless, container(6, 6, 1, [['scan', 0, 0, 6, 1]]));
  expect(sound!.at(-1)).toEqual(['coupon', 6, 0, 6, 1]);
});

test('a document that has its coupon, or no room for one, comes back as it was', () => {
  const narrow = {
    top: {},
    tabs: [{ elements: [{ type: 'buttons', buttons: [{ id: 'coupon' }] }] }],
  };
  const unplaced = { type: 'container', children: [{ type: 'button', id: 'coupon' }] };
  // In turn: no record at all, a coupon in a container that has no rect, columns with nothing to
  // stand beside, and a coupon in a phone tab. `toBe` asks for the same object, so the old columns
  // must not come back upgraded either.
  const documents = ['testo', layout(unplaced, button(['scan', 0, 0, 1, 1])), { columns: [] }, { narrow }];
  for (const document of documents) expect(withCouponButton(document)).toBe(document);
});

test('the phone’s first box of buttons takes the coupon', () => {
  const box = (id: string) => ({ type: 'buttons', size: 'small', buttons: [{ id }] });
  const narrow = { top: { elements: [{ type: 'order' }, box('note'), box('scan')] }, tabs: [] };
  const before = structuredClone(narrow);
  const withCoupon = { ...box('note'), buttons: [{ id: 'note' }, { id: 'coupon' }] };
  expect(withCouponButton({ narrow })).toEqual({
    narrow: { top: { elements: [{ type: 'order' }, withCoupon, box('scan')] }, tabs: [] },
  });
  // The input must not change: the box that gets the coupon is a copy.
  expect(narrow).toEqual(before);
});

test('a derived phone register that shows the coupon is left to be derived', () => {
  const pieces = [
    { type: 'menu', x: 0, y: 0, w: 6, h: 12 },
    { type: 'lines', x: 6, y: 0, w: 6, h: 11 },
  ];
  const without = parseRegisterLayoutTolerant(layout(...pieces))!;
  expect(withCouponInNarrow(without).narrow?.top.elements).toHaveLength(2);
  const having = parseRegisterLayoutTolerant(layout(...pieces, button(['coupon', 6, 11, 2, 1])))!;
  // The same object back means `narrow` is still null, so the phone layout keeps following the
  // grid.
  expect(withCouponInNarrow(having)).toBe(having);
});
