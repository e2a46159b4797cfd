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
