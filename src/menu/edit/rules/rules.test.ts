import { describe, expect, it } from 'vitest';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import { NETWORK_ERROR_TEXT } from '../../../sync/refusals/work-error-text';
import { PartialSaveError } from '../modifiers/source/run-modifier-mutations';
import { checkColor, checkName, checkPrice } from './checks';
import { editFailureText } from './edit-failure-text';
import { isLinkAlreadyGone, linkOrder, mergeReorder, nextMenuCategorySortOrder } from './link-order';
import { defaultVatChoice, priceCentsText, priceWriteFor, storedPriceFill } from './prices';

it.each([
  ['what another till placed keeps its place', ['a', 'x', 'b', 'c'], ['c', 'b', 'a'], ['c', 'x', 'b', 'a']],
  ['what the cloud has dropped is left out', ['a', 'x', 'b', 'c'], ['c', 'z', 'a'], ['c', 'x', 'b', 'a']],
  ['nothing is lost when nothing is known', ['a', 'b'], ['z'], ['a', 'b']],
])('merges an order into that of the cloud: %s', (_why, current, wanted, merged) => {
  expect(mergeReorder(current, wanted)).toEqual(merged);
});

it('reads the order of links, and finds the end of one menu', () => {
  const links = [
    { menuId: 'sala', categoryId: 'b', sortOrder: 7 },
    { menuId: 'bar', categoryId: 'z', sortOrder: 20 },
    { menuId: 'sala', categoryId: 'a', sortOrder: 2 },
  ];
  const order = linkOrder(
    links,
    ({ menuId }) => menuId === 'sala',
    ({ sortOrder }) => sortOrder,
    ({ categoryId }) => categoryId,
  );
  expect(order).toEqual(['a', 'b']);
  expect([nextMenuCategorySortOrder(links, 'sala'), nextMenuCategorySortOrder(links, 'new')]).toEqual([8, 0]);
  expect(isLinkAlreadyGone(new Error('menu_category not found: sala z'))).toBe(true);
  expect(isLinkAlreadyGone(new Error('product not found'))).toBe(false);
});

const WRONG_PRICE = 'Prezzo non valido: scrivi un importo sopra zero, come 8,50';
it.each([
  [checkName(' Orata '), 'Orata'],
  [checkName('  '), 'Scrivi un nome'],
  [checkColor('#d63f00 '), '#D63F00'],
  [checkColor('#d63f0'), 'Colore non valido'],
  [checkPrice('8.5'), 850],
  [checkPrice(' '), 'Scrivi un prezzo'],
  [checkPrice('0'), WRONG_PRICE],
  [checkPrice('8,505'), WRONG_PRICE],
])('reads what was typed: %o', (check, expected) => {
  expect(check.ok ? check.value : check.reason).toBe(expected);
});

describe('a price', () => {
  const net = { grossCents: 770, netCents: 700 };

  it('is shown on the side on which it was entered', () => {
    expect(storedPriceFill(net)).toEqual({ side: 'net', text: '7,00' });
    expect(storedPriceFill({ grossCents: 123_456, netCents: null })).toEqual({ side: 'gross', text: '1234,56' });
    expect(priceCentsText(7)).toBe('0,07');
  });

  it('is written only when it or its side changes', () => {
    expect(priceWriteFor(net, { side: 'net', cents: 700 }, 'sala')).toBeNull();
    expect(priceWriteFor(net, { side: 'gross', cents: 770 }, 'sala')).toEqual({
      priceListId: 'sala',
      grossPriceCents: 770,
    });
  });

  it('takes the usual VAT only where the location has it', () => {
    const usual = [
      { basisPoints: 1000, isDefault: false },
      { basisPoints: 2200, isDefault: true },
    ];
    expect(defaultVatChoice(usual, usual)).toEqual({ basisPoints: 2200, notice: null });
    expect(defaultVatChoice(usual, [{ basisPoints: 1000 }])).toMatchObject({
      basisPoints: null,
      notice: 'Nessuna IVA predefinita impostata. Scegli tu l’aliquota giusta.',
    });
    expect(defaultVatChoice(null, usual).notice).toContain('servono i permessi fiscali');
  });
});

it.each([
  [new TypeError('Failed to fetch'), NETWORK_ERROR_TEXT],
  [new GraphqlRequestError('no answer within 20000ms', { timedOut: true }), NETWORK_ERROR_TEXT],
  [new GraphqlRequestError('Nome già in uso', { serverAnswered: true }), 'Nome già in uso'],
  [
    new PartialSaveError(new GraphqlRequestError('Nome già in uso', { serverAnswered: true }), 1, null),
    'Nome già in uso',
  ],
  [new PartialSaveError(new TypeError('Failed to fetch'), 1, null), NETWORK_ERROR_TEXT],
])('says why the menu was not changed: %o', (failure, text) => {
  expect(editFailureText(failure)).toBe(text);
});
