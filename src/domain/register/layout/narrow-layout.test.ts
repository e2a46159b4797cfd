import { expect, test } from 'vitest';
import type { RegisterButtonId } from './buttons';
import { deriveNarrowLayout, deriveNarrowRaw, missingButtonsInNarrow } from './narrow-layout';
import type { RegisterLayout, RegisterNode } from './register-layout';

const menu: RegisterNode = { type: 'menu', x: 0, y: 2, w: 7, h: 10 };
const lines: RegisterNode = { type: 'lines', x: 0, y: 0, w: 12, h: 8 };
const button = (id: RegisterButtonId, x: number, y: number): RegisterNode => ({
  type: 'button',
  x,
  y,
  w: 1,
  h: 1,
  button: { id },
});
const side = (...children: RegisterNode[]): RegisterNode => ({ type: 'container', x: 7, y: 2, w: 5, h: 10, children });
const layout = (...children: RegisterNode[]): RegisterLayout => ({ version: 2, root: { children }, narrow: null });

test('buttons are read by row, then from the left, whatever holds them', () => {
  const strip: RegisterNode = {
    type: 'container',
    x: 0,
    y: 0,
    w: 6,
    h: 2,
    children: [button('scan', 0, 1), button('search', 11, 0)],
  };
  const wide = layout(side(lines, button('cash', 0, 9), button('course', 6, 9)), menu, button('note', 9, 0), strip);
  expect(deriveNarrowLayout(wide)).toEqual({
    top: {
      elements: [
        { type: 'order' },
        {
          type: 'buttons',
          size: 'small',
          buttons: [{ id: 'search' }, { id: 'note' }, { id: 'scan' }, { id: 'course' }],
        },
      ],
    },
    tabs: [
      { label: 'Categorie', elements: [{ type: 'menu' }] },
      { label: 'Pulsanti', elements: [{ type: 'buttons', size: 'large', buttons: [{ id: 'cash' }] }] },
    ],
  });
});

test('the keypad has a tab of its own, and without it or a payment there is none', () => {
  const tabs = (...rest: RegisterNode[]) =>
    deriveNarrowLayout(layout(menu, side(lines), ...rest)).tabs.map(({ label, elements }) => [
      label,
      ...elements.map(({ type }) => type),
    ]);
  expect(tabs({ type: 'keypad', x: 0, y: 0, w: 3, h: 2 }, { type: 'courses', x: 3, y: 0, w: 1, h: 2 })).toEqual([
    ['Categorie', 'courses', 'menu'],
    ['Tastierino', 'keypad'],
  ]);
  expect(tabs()).toEqual([['Categorie', 'menu']]);
});

test('an unread document keeps what its buttons hold', () => {
  const future = { type: 'button', id: 'tip', x: 0, y: 0, w: 1, h: 1, print: { copy: 'always' } };
  expect(deriveNarrowRaw({ root: { children: [future, { type: 'menu' }, 'lines'] } })).toEqual({
    top: { elements: [{ type: 'buttons', size: 'small', buttons: [{ id: 'tip', print: { copy: 'always' } }] }] },
    tabs: [{ label: 'Categorie', elements: [] }],
  });
});

test('buttons that the own phone layout leaves out are named', () => {
  const wide = layout(menu, side(lines, button('cash', 0, 9), button('note', 1, 9)));
  const narrow = {
    top: { elements: [{ type: 'order' }, { type: 'buttons', size: 'small', buttons: [{ id: 'note' }] }] },
    tabs: [{ label: 'Menu', elements: [{ type: 'menu' }] }],
  } as const;
  expect(missingButtonsInNarrow({ ...wide, narrow })).toEqual(['cash']);
  expect(missingButtonsInNarrow(wide)).toEqual([]);
});
