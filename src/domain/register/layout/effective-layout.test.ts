import { expect, test } from 'vitest';
import { effectiveRegisterLayout } from './effective-layout';

const drawn = (menuColumns: number) => ({
  version: 2,
  root: {
    children: [
      { type: 'menu', x: 0, y: 0, w: menuColumns, h: 12 },
      { type: 'lines', x: menuColumns, y: 0, w: 12 - menuColumns, h: 10 },
      { type: 'button', id: 'cash', x: menuColumns, y: 10, w: 2, h: 2 },
    ],
  },
});

const boxOf = (h: number, children: readonly object[]) => ({ type: 'container', x: 7, y: 11, w: 3, h, children });

test.each([
  ['its own', { terminalId: 'bar' }, 5],
  ['the location’s without one of its own', { terminalId: 'sala' }, 7],
  ['the location’s on a handheld of the till', { terminalId: 'bar', handheld: true }, 7],
  ['the built-in one when its own is broken', { terminalId: 'rotto' }, null],
])('a till draws %s', (_, device, menuColumns) => {
  const layout = effectiveRegisterLayout({
    locationLayout: drawn(7),
    terminalLayouts: { bar: drawn(5), rotto: null },
    handheld: false,
    ...device,
  });
  expect(layout?.root.children[0]!.w ?? null).toBe(menuColumns);
});

const PAY = [
  { type: 'button', id: 'cash', x: 0, y: 0, w: 6, h: 1 },
  { type: 'button', id: 'card', x: 6, y: 0, w: 6, h: 1 },
];
const SEND = { type: 'send', x: 10, y: 10, w: 2, h: 2 };

test.each([
  { fault: 'the box of all payments hangs over the edge', nodes: [boxOf(2, PAY), SEND], usable: false },
  { fault: 'one payment lies on the other', nodes: [boxOf(1, [...PAY, PAY[0]!]), SEND], usable: true },
  { fault: 'the send button lies on the payments', nodes: [boxOf(1, PAY), { ...SEND, x: 7, y: 11 }], usable: false },
  { fault: 'nothing, and nobody is to pay here', nodes: [SEND], usable: true },
])('a counter that can’t collect or send any more gives way to the built-in one: $fault', ({ nodes, usable }) => {
  const [menu, lines] = drawn(7).root.children;
  const locationLayout = { version: 2, root: { children: [menu, lines, ...nodes] } };
  const layout = effectiveRegisterLayout({ locationLayout, terminalLayouts: {}, terminalId: null, handheld: false });
  expect(layout !== null).toBe(usable);
});

test('a layout drawn before coupons offers them on both registers', () => {
  const layout = effectiveRegisterLayout({
    locationLayout: {
      ...drawn(7),
      narrow: {
        top: { elements: [{ type: 'order' }] },
        tabs: [{ label: 'Menu', elements: [{ type: 'menu' }] }],
      },
    },
    terminalLayouts: {},
    terminalId: null,
    handheld: false,
  });
  expect(layout?.root.children.at(-1)).toEqual({ type: 'button', x: 9, y: 10, w: 2, h: 2, button: { id: 'coupon' } });
  expect(layout?.narrow?.top.elements).toEqual([
    { type: 'order' },
    { type: 'buttons', size: 'small', buttons: [{ id: 'coupon' }] },
  ]);
});
