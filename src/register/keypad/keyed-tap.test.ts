import { expect, it } from 'vitest';
import type { ProductPick } from '../../menu/product-pick';
import { keyedTapOf, type ProductTapped } from './keyed-tap';

const pizza: ProductPick = { kind: 'add', unitPriceCents: 800, vatRateBasisPoints: 1000, modifiers: null };
const steak: ProductPick = { ...pizza, modifiers: { pricedByOptions: false } };
const fish: ProductPick = { kind: 'askPrice', asksName: false, vatRateBasisPoints: 1000, modifiers: null };
const plain = { quantity: 1, unitPriceCents: null };

it.each<[string, Partial<ProductTapped>, object]>([
  ['a quantity', { mode: 'quantity' }, { kind: 'add', line: { quantity: 12, unitPriceCents: null }, endsMode: true }],
  ['a price', { mode: 'amount' }, { kind: 'add', line: { quantity: 1, unitPriceCents: 12 }, endsMode: true }],
  ['nothing', { mode: 'amount', typed: null }, { kind: 'add', line: plain, endsMode: true }],
  ['a discount', { mode: 'percent' }, { kind: 'add', line: plain, endsMode: false }],
  ['a number of the last mode', { typed: { mode: 'amount', digits: '12' } }, { kind: 'add', line: plain }],
  ['a price for what costs as its option', { mode: 'amount', pricedByOption: true }, { rule: 'item_priced_by_option' }],
  ['a price for what has none', { mode: 'amount', pick: fish }, { kind: 'tillPrice', unitPriceCents: 12 }],
  ['a quantity for what has no price', { mode: 'quantity', pick: fish }, { kind: 'dialog', line: { quantity: 12 } }],
  ['a price for what also wants a name', { mode: 'amount', pick: { ...fish, asksName: true } }, { kind: 'dialog' }],
  ['a price for what wants a choice', { mode: 'amount', pick: steak }, { kind: 'modifiers' }],
])('with %s typed before it', (_typed, tapped, tap) => {
  const mode = tapped.mode ?? 'quantity';
  const all = { pick: pizza, pricedByOption: false, mode, typed: { mode, digits: '12' }, ...tapped };
  expect(keyedTapOf(all)).toMatchObject(tap);
});
