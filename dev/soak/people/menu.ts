import { orderItemVatRateToBasisPoints } from '../../../src/domain/money/vat-basis-points';
import { priceOfDish } from '../../../src/domain/order-lines/dish-price';
import type { PosChannel } from '../../../src/store/catalogue/kinds';
import { readCover } from '../../../src/store/catalogue/readers/menus';
import { readProducts } from '../../../src/store/catalogue/readers/products';
import type { CatalogModifierOption, CatalogProduct } from '../../../src/store/catalogue/records';
import type { LocalDb } from '../../../src/store/local-db';
import type { LineGesture, ModifierChoice } from '../../../src/sync/gestures/lines/line-gesture';
import type { CoverProduct } from '../../../src/sync/gestures/order/cover-line';
import type { Dice } from '../clockwork/dice';
import type { WithOrder } from './at-the-till';

export const HOUSE = 'porto';

export function coverAt(db: LocalDb): CoverProduct | undefined {
  const cover = readCover(db, HOUSE);
  if (!cover) return undefined;
  const { id: productId, name, priceCents: unitPriceCents, vatRatePercent } = cover;
  return { productId, name, unitPriceCents, vatRatePercent };
}

const productsFor = ({ db, order }: WithOrder) => readProducts(db, HOUSE, order.channel as PosChannel);

/** Undefined once the office has taken it off. */
export const productWith = (at: WithOrder, productId: string) => productsFor(at).find(({ id }) => id === productId);

type Dish = Omit<LineGesture, 'orderId' | 'quantity'>;

/** Not everything leaves the house. */
const isSold = ({ type, priceCents, askPrice }: CatalogProduct) =>
  type === 'standard' && (priceCents !== null || askPrice !== null);

export const someDish = (at: WithOrder): Dish => dishOf(at.dice.oneOf(productsFor(at).filter(isSold)), at.dice);

/** What is on the board today, under a name of its own. */
export const dishOfTheDay = (at: WithOrder, name: string): Dish => ({
  ...dishOf(at.dice.oneOf(productsFor(at).filter(({ askName }) => askName)), at.dice),
  name,
});

/** A product as the till sells it, with what the guest wants on it. Of what has no price, the waiter knows name and price. */
export function dishOf(product: CatalogProduct, dice: Dice): Dish {
  const { id: productId, name, priceCents, vatRatePercent } = product;
  const modifiers = someModifiers(product, dice);
  const dish = { productId, modifiers };
  if (priceCents !== null) {
    const vatRateBasisPoints = orderItemVatRateToBasisPoints(vatRatePercent!);
    return { ...dish, name, ...priceOfDish(product, modifiers, { unitPriceCents: priceCents, vatRateBasisPoints }) };
  }
  const typed = { name: `${name} ${dice.between(1, 99)}`, unitPriceCents: dice.between(8, 40) * 100 };
  return { ...dish, ...typed, vatRateBasisPoints: 1000, till: { price: true, name: true } };
}

export const someModifiers = ({ modifierGroups }: CatalogProduct, dice: Dice): ModifierChoice[] =>
  modifierGroups.flatMap(({ options, minSelect, maxSelect }) => {
    const wanted = dice.falls(0.4) ? dice.between(0, 3) : 0;
    const count = Math.max(minSelect, Math.min(wanted, maxSelect ?? options.length));
    return dice.shuffled(options).slice(0, count).map(toChoice);
  });

const toChoice = ({ id, productId, name, priceCents, vatRatePercent }: CatalogModifierOption): ModifierChoice => ({
  optionId: id,
  productId: productId!,
  name,
  unitPriceCents: priceCents,
  vatRateBasisPoints: orderItemVatRateToBasisPoints(vatRatePercent),
});
