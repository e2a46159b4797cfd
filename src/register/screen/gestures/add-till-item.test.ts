import { beforeEach, expect, it, vi } from 'vitest';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import type { CatalogProduct } from '../../../store/catalogue/records';
import { takePayment } from '../../../store/payments/payment-fixtures';
import { queuedGestures } from '../../../sync/gestures/gesture-fixtures';
import { PRICE_REFUSAL_TEXT } from '../../keypad/price-refusal-text';
import { openRegister, option, PRODUCTS } from '../register-fixture';
import { addTillItem } from './add-till-item';
import { saveModifiers } from './modifiers';
import { pickProduct } from './pick-product';

const manager = vi.hoisted(() => ({ says: (): Promise<string | null> => Promise.resolve(null) }));
vi.mock('../../../accounts/authorize/authorize', () => ({ authorize: () => manager.says() }));
beforeEach(() => {
  manager.says = () => Promise.resolve(null);
});

const ORATA = { name: 'Orata', unitPriceCents: 1250, vatRateBasisPoints: 1000, till: { price: true, name: true } };

/** Asks for what the product lacks, with 5,00 typed on the keypad before. */
async function ask(facts: Partial<CatalogProduct>) {
  const register = openRegister();
  const { page, db } = register;
  const payload = { ...PRODUCTS[0]!, ...facts };
  replaceCatalog(db, 'product', 'trattoria', [{ id: payload.id, payload }], '');
  page.changeKeypadMode('amount');
  const nothing = { glyph: null, displayText: null, canConfirm: true, block: null, offText: null, confirm: () => {} };
  page.keyed.set({ ...nothing, mode: 'amount', digits: '500' });
  await pickProduct(page, payload.id);
  const { dialog } = page.state;
  if (dialog?.kind !== 'tillItem') throw new Error('no question');
  return { ...register, target: dialog.target };
}

const ASKS_PRICE = { priceCents: null, vatRatePercent: null, askPrice: { vatRatePercent: 10 }, askName: true };

it('adds what is not on the menu, and once for two fast taps', async () => {
  const { page, db, lines, target } = await ask(ASKS_PRICE);
  await Promise.all([addTillItem(page, target, ORATA), addTillItem(page, target, ORATA)]);
  expect([lines(), page.state.dialog]).toEqual([['1 Orata 1250'], null]);
  expect(queuedGestures(db, page.orderId)[1]).toMatchObject({ name: 'Orata', unitPriceCents: 1250 });
});

it.each([
  { when: 'nobody signs', signer: null, isPaid: false, answer: null, added: [] },
  {
    when: 'money was taken',
    signer: 'manager',
    isPaid: true,
    answer: PRICE_REFUSAL_TEXT.order_already_paid,
    added: [],
  },
  { when: 'a manager signs', signer: 'manager', isPaid: false, answer: null, added: ['1 Orata 500'] },
])(
  'asks on for a named dish at a typed price unless it was added: $when',
  async ({ signer, isPaid, answer, added }) => {
    const { page, db, lines, target } = await ask({ askName: true });
    manager.says = () => Promise.resolve(signer);
    if (isPaid) takePayment(db, 'payment', { orderId: page.orderId });
    expect(await addTillItem(page, target, { ...ORATA, unitPriceCents: 800, till: { name: true } })).toBe(answer);
    expect([lines(), page.state.dialog === null]).toEqual([added, added.length > 0]);
  },
);

it('goes on to the choices that the dish must have', async () => {
  const doneness = { id: 'cottura', name: 'Cottura', kind: 'standard', maxSelect: 1, pricingMode: 'add' } as const;
  const modifierGroups = [{ ...doneness, minSelect: 1, options: [option('rare', 0)] }];
  const { page, db, target } = await ask({ ...ASKS_PRICE, modifierGroups });
  await addTillItem(page, target, ORATA);
  const { dialog } = page.state;
  if (dialog?.kind !== 'modifiers') throw new Error('no choices');
  const rare = { optionId: 'with rare', productId: 'rare', name: 'rare', unitPriceCents: 0, vatRateBasisPoints: 1000 };
  await saveModifiers(page, dialog.target, { modifiers: [rare], note: null, printCorrection: null });
  expect(queuedGestures(db, page.orderId)[1]).toMatchObject({
    name: 'Orata',
    unitPriceCents: 1250,
    modifierOptionIds: ['with rare'],
  });
});
