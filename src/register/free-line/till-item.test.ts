import { expect, it } from 'vitest';
import type { CatalogProduct } from '../../store/catalogue/records';
import { PLAIN_LINE } from '../keypad/keyed-tap';
import { readTillItem, type TillItemTarget, type TypedItem } from './till-item';

const CATCH = { kind: 'askPrice', asksName: true, vatRateBasisPoints: 1000, modifiers: null } as const;
const SOUP = { kind: 'askName', unitPriceCents: 800, vatRateBasisPoints: 1000, modifiers: null } as const;

const read = (pick: TillItemTarget['pick'], typed: Partial<TypedItem>) => {
  const product = { name: 'Fuori carta' } as CatalogProduct;
  const fields = { description: ' Orata ', price: '12,50', vatRateBasisPoints: null, ...typed };
  const result = readTillItem({ product, pick, line: PLAIN_LINE }, fields);
  return result.ok ? result.item : result.reason;
};

it('tells what was typed at the till from what the catalogue says', () => {
  const orata = { name: 'Orata', unitPriceCents: 1250, vatRateBasisPoints: 1000 };
  expect(read(CATCH, {})).toEqual({ ...orata, till: { price: true, vatRate: false, name: true } });
  expect(read(CATCH, { vatRateBasisPoints: 2200 })).toMatchObject({
    vatRateBasisPoints: 2200,
    till: { vatRate: true },
  });
  expect(read({ ...CATCH, asksName: false }, {})).toMatchObject({ name: 'Fuori carta', till: { name: false } });
  expect(read(SOUP, {})).toEqual({ ...orata, unitPriceCents: 800, till: { name: true } });
});

const PRICE = 'scrivi un prezzo maggiore di zero, per esempio 12,50';
it.each<[Partial<TypedItem>, string]>([
  [{ description: ' ' }, 'scrivi una descrizione'],
  [{ price: '' }, PRICE],
  [{ price: '0,00' }, PRICE],
  [{ price: '1,234' }, PRICE],
  [{ price: '1.000,00' }, PRICE],
  [{ price: '10000000' }, PRICE],
])('waits while %o is typed', (typed, reason) => {
  expect(read(CATCH, typed)).toBe(reason);
});
