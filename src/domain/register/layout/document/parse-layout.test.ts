/*
 * Feeds damaged, odd and outdated values to the tolerant reader and checks what survives. Most
 * cases start from a menu and lines, the pair without which the result is null, and put the nodes
 * under test in the free space below the lines. `kept` cuts that pair off again, so a case sees
 * its own nodes alone. Strict comparisons are used where a member must be absent rather than
 * undefined.
 */
import { expect, test } from 'vitest';
import { parseRegisterLayoutTolerant } from './parse-layout';

const menu = { type: 'menu', x: 0, y: 0, w: 6, h: 12 };
const lines = { type: 'lines', x: 6, y: 0, w: 6, h: 6 };
/**
 * Row 11 is the last one. Containers begin at row 6, so one of up to 5 rows leaves these buttons
 * free.
 */
const button = (id: string, x: number, options: object = {}) => ({
  type: 'button',
  id,
  x,
  y: 11,
  w: 1,
  h: 1,
  ...options,
});
const container = (h: number, ...children: unknown[]) => ({ type: 'container', x: 6, y: 6, w: 6, h, children });

const parse = (children: unknown, rest: object = {}) =>
  parseRegisterLayoutTolerant({ version: 2, root: { children }, ...rest });

/** What stands below the menu and the lines. */
const kept = (...nodes: unknown[]) => parse([menu, lines, ...nodes])!.root.children.slice(2);

// A menu 7 wide covers column 6, where the lines begin; the menu is read first, so the lines go. A
// height of 13 passes the 12 rows, and the text '0' is no whole number. Each time one of the two
// needed pieces is missing.
test.each([
  ['text', 'layout'],
  ['a newer format', { version: 3, root: { children: [menu, lines] } }],
  ['no root', { version: 2 }],
  ['lines dropped for overlapping the menu', { root: { children: [{ ...menu, w: 7 }, lines] } }],
  ['lines that end past the last row', { root: { children: [menu, { ...lines, h: 13 }] } }],
  ['a menu placed by text', { root: { children: [{ ...menu, x: '0' }, lines] } }],
])('%s leaves no layout', (_, value) => {
  expect(parseRegisterLayoutTolerant(value)).toBeNull();
});

// Only a number above the current version turns a layout away. The text '3' is no number, and the
// result bears version 2 whatever came in.
test.each([undefined, 1, 0, '3', null])('version %o reads on', (version) => {
  expect(parse([menu, lines], { version })).toEqual({ version: 2, root: { children: [menu, lines] }, narrow: null });
});

// The container comes first, so its `cash` and its send piece win over the later ones. The menu in
// it needs 12 rows where the container has 2, and `tip` is no known button.
test('of two alike the first in the tree stays, and a send button stands beside the send piece', () => {
  const send = { type: 'send', x: 0, y: 0, w: 6, h: 1 };
  const first = container(2, send, menu, { ...button('cash', 6), y: 0 });
  const nodes = kept(first, button('cash', 6), button('send', 7), button('send', 8), button('tip', 9), {
    ...send,
    x: 9,
    y: 9,
    w: 1,
  });
  expect(nodes).toMatchObject([
    { children: [{ type: 'send' }, { button: { id: 'cash' } }] },
    { x: 7, button: { id: 'send' } },
  ]);
  expect(nodes).toHaveLength(2);
});

test('containers go when nothing in them stays', () => {
  const total = { type: 'total', x: 0, y: 0, w: 12, h: 1 };
  const nested = (depth: number): unknown =>
    depth === 0 ? total : { type: 'container', x: 0, y: 0, w: 12, h: 1, children: [nested(depth - 1)] };
  // Row 4 with a height of 2 ends at 6, past the container's 5 rows, and the emptied container
  // goes as well.
  expect(kept(container(5, { ...total, y: 4, h: 2 }))).toEqual([]);
  // With the outer one this makes four containers inside each other, the deepest that is read. One
  // more is refused at the bottom, and then each container above it turns out empty.
  expect(kept(container(5, nested(3)))).toHaveLength(1);
  expect(kept(container(5, nested(4)))).toEqual([]);
});

// The second label has 17 characters, one too many, and the third is empty once trimmed. Of
// `print` the valid members stay, `false` among them, but only on a button that prints.
// `mode_amount` loses its icon and display and keeps its tone.
test.each<[string, object, object]>([
  [
    'cash',
    { label: '  Contanti ', icon: 'coins', tone: 'danger', display: 'text' },
    { label: 'Contanti', icon: 'coins', tone: 'danger', display: 'text' },
  ],
  ['cash', { label: 'Diciassette carat', icon: 'rocket', tone: 'pink', prebillMode: 'ticket', color: 'red' }, {}],
  ['cash', { label: '   ' }, {}],
  ['cash', { print: { copy: 'no', sendUnsent: true } }, { print: { sendUnsent: true } }],
  ['cash', { print: { copy: 1 } }, {}],
  ['note', { print: { copy: true } }, {}],
  ['prebill', { prebillMode: 'combined', print: { copy: false } }, { prebillMode: 'combined', print: { copy: false } }],
  ['mode_amount', { icon: 'coins', display: 'text', tone: 'info' }, { tone: 'info' }],
])('a %s button with %j keeps %j', (id, options, expected) => {
  const [node] = kept(button(id, 6, options));
  // `toStrictEqual` fails on a member that is there but undefined, which `toEqual` would let pass.
  expect(node).toStrictEqual({ type: 'button', x: 6, y: 11, w: 1, h: 1, button: { id, ...expected } });
});

const order = { type: 'order' };
const menuTab = { label: ' Menu ', elements: [{ type: 'menu' }, { type: 'clock' }] };

// 'LARGE' is not 'large' and falls back to small. A box whose buttons are all unknown goes, and so
// does a tab without elements, while the rest of the phone layout stands.
test('a phone layout keeps what can be drawn', () => {
  const buttons = { type: 'buttons', size: 'LARGE', buttons: [{ id: 'cash' }, { id: 'tip' }, 'note'] };
  const narrow = {
    top: { elements: [order, buttons, { type: 'buttons', buttons: [{ id: 'tip' }] }] },
    tabs: [menuTab, { label: 'Vuota', elements: [] }],
  };
  expect(parse([menu, lines], { narrow })?.narrow).toEqual({
    top: { elements: [order, { type: 'buttons', size: 'small', buttons: [{ id: 'cash' }] }] },
    tabs: [{ label: 'Menu', elements: [{ type: 'menu' }] }],
  });
});

// These faults cost the whole phone layout, not just the part that has them: the null tells that
// it has to be derived.
test.each([
  ['no order on top', { top: { elements: [{ type: 'menu' }] }, tabs: [menuTab] }],
  ['a tab without a label', { top: { elements: [order] }, tabs: [menuTab, { elements: [order] }] }],
  ['no menu in its tabs', { top: { elements: [order] }, tabs: [{ label: 'Ordine', elements: [order] }] }],
])('a phone layout with %s is derived instead', (_, narrow) => {
  expect(parse([menu, lines], { narrow })).toMatchObject({ narrow: null });
});

test('an appearance keeps its valid choices, and goes without any', () => {
  const appearance = {
    textSize: { general: 'XXL', toolbar: 'L' },
    buttonStyle: { payment: 'filled', modes: 'round' },
    tileStyle: { products: 3 },
  };
  // The only choice in `tileStyle` is invalid, so the group itself is gone too.
  expect(parse([menu, lines], { appearance })?.appearance).toStrictEqual({
    textSize: { toolbar: 'L' },
    buttonStyle: { payment: 'filled' },
  });
  expect(parse([menu, lines], { appearance: { textSize: { general: 'XXL' } } })).not.toHaveProperty('appearance');
});
