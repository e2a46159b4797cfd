import { expect, it } from 'vitest';
import type { RegisterButtonId } from '../../../domain/register/layout/buttons';
import type { NarrowLayout, RegisterLayout, RegisterNode } from '../../../domain/register/layout/register-layout';
import { counterLacksConfirm, sendsBesideTotal } from './missing-submit';

const place = { x: 0, y: 0, w: 1, h: 1 };
const button = (id: RegisterButtonId): RegisterNode => ({ type: 'button', ...place, button: { id } });
const SEND: RegisterNode = { type: 'send', ...place };

const phoneWith = (...ids: RegisterButtonId[]): NarrowLayout => ({
  top: { elements: [{ type: 'order' }, { type: 'buttons', size: 'small', buttons: ids.map((id) => ({ id })) }] },
  tabs: [{ label: 'Menu', elements: [{ type: 'menu' }] }],
});
const layoutOf = (counter: RegisterNode, narrow: NarrowLayout | null): RegisterLayout => ({
  version: 2,
  root: { children: [{ type: 'container', ...place, children: [counter] }] },
  narrow,
});

it.each([
  { counter: SEND, phone: phoneWith('send'), sends: true },
  { counter: button('send_confirm'), phone: phoneWith('note'), sends: true },
  { counter: button('send_confirm'), phone: phoneWith('send'), sends: false },
  { counter: button('send'), phone: null, sends: false },
  { counter: button('note'), phone: phoneWith('note'), sends: false },
])('a phone sends what the counter sends, beside the total: $sends', ({ counter, phone, sends }) => {
  expect(sendsBesideTotal(layoutOf(counter, phone))).toBe(sends);
});

it.each([
  { counter: SEND, lacks: false },
  { counter: button('confirm'), lacks: false },
  { counter: button('send'), lacks: true },
])('finds out whether a counter can confirm what is typed: $lacks', ({ counter, lacks }) => {
  expect(counterLacksConfirm(layoutOf(counter, null))).toBe(lacks);
});
