import { expect, it } from 'vitest';
import type { RegisterButtonId } from '../../../domain/register/layout/buttons';
import type { NarrowTab, RegisterLayout, RegisterNode } from '../../../domain/register/layout/register-layout';
import { drawnTabs } from './drawn-tabs';
import { layoutTraits } from './layout-traits';

const place = { x: 0, y: 0, w: 1, h: 1 };
const button = (id: RegisterButtonId): RegisterNode => ({ type: 'button', ...place, button: { id, label: 'wide' } });
const TABS: readonly NarrowTab[] = [
  { label: 'Incassa', elements: [{ type: 'buttons', size: 'large', buttons: [{ id: 'cash', label: 'narrow' }] }] },
  { label: 'Menu', elements: [{ type: 'courses' }, { type: 'menu' }] },
  { label: 'Tasti', elements: [{ type: 'keypad' }] },
];
const layoutOf = (children: readonly RegisterNode[], tabs: readonly NarrowTab[] | null = null): RegisterLayout => ({
  version: 2,
  root: {
    children: [
      { type: 'menu', ...place },
      { type: 'container', ...place, children },
    ],
  },
  narrow: tabs && { top: { elements: [{ type: 'order' }] }, tabs },
});
const KEYPAD = { type: 'keypad', ...place } as const;
const DRAWN = layoutOf([button('cash'), button('card')], TABS);

it.each([
  { on: 'the built-in counter', layout: null, wide: true, from: 'menu', typesIn: 'menu' },
  { on: 'the built-in phone', layout: null, wide: false, from: 'menu', typesIn: 'keypad' },
  { on: 'a counter with a keypad', layout: layoutOf([KEYPAD]), wide: true, from: 'menu', typesIn: 'menu' },
  { on: 'a counter without', layout: DRAWN, wide: true, from: 'menu', typesIn: null },
  { on: 'a phone with tabs of its own', layout: DRAWN, wide: false, from: '1', typesIn: '2' },
  { on: 'a phone that follows the counter', layout: layoutOf([KEYPAD]), wide: false, from: 'menu', typesIn: '1' },
  { on: 'a phone without a keypad', layout: layoutOf([], TABS.slice(0, 2)), wide: false, from: '1', typesIn: null },
])('finds the keypad on $on', ({ layout, wide, from, typesIn }) => {
  const traits = layoutTraits(layout, wide);
  expect(traits.tabToType(from)).toBe(typesIn);
  if (typesIn !== null) expect(traits.tabToType(typesIn)).toBe(typesIn);
});

it('takes courses and the settings of a button from what the screen shows', () => {
  const [counter, phone] = [layoutTraits(DRAWN, true), layoutTraits(DRAWN, false)];
  expect([counter.hasCourses, phone.hasCourses]).toEqual([false, true]);
  expect([counter.buttonOf('cash')?.label, phone.buttonOf('cash')?.label]).toEqual(['wide', 'narrow']);
  expect(phone.buttonOf('card')).toBeUndefined();
});

it('keeps the keypad in its tab for an operator who takes no payments', () => {
  const tabs = drawnTabs(TABS, {});
  expect(tabs.map(({ label }) => label)).toEqual(['Menu', 'Tasti']);
  expect(tabs.find(({ id }) => id === layoutTraits(DRAWN, false).tabToType('1'))?.label).toBe('Tasti');
});
