import { orderItemVatRateToBasisPoints } from '../../../src/domain/money/vat-basis-points';
import { readCover } from '../../../src/store/catalogue/readers/menus';
import { readProducts } from '../../../src/store/catalogue/readers/products';
import type { CatalogModifierOption, CatalogProduct } from '../../../src/store/catalogue/records';
import type { LocalDb } from '../../../src/store/local-db';
import type { LineGesture, ModifierChoice } from '../../../src/sync/gestures/lines/line-gesture';
import type { CoverProduct } from '../../../src/sync/gestures/order/cover-line';
import type { Dice } from '../dice';

export const HOUSE = 'porto';

export function coverAt(db: LocalDb): CoverProduct | undefined {
  const cover = readCover(db, HOUSE);
  if (!cover) return undefined;
  const { id: productId, name, priceCents: unitPriceCents, vatRatePercent } = cover;
  return { productId, name, unitPriceCents, vatRatePercent };
}

type Dish = Omit<LineGesture, 'orderId' | 'quantity'>;

/** Something from the till's own menu, with what the guest wants on it. */
export function someDish(db: LocalDb, dice: Dice): Dish {
  const product = dice.oneOf(readProducts(db, HOUSE).filter(({ type }) => type === 'standard'));
  const dish = { productId: product.id, name: product.name, modifiers: someModifiers(product, dice) };
  if (product.priceCents === null) {
    const price = { unitPriceCents: dice.between(8, 40) * 100, vatRateBasisPoints: 1000 };
    return { ...dish, ...price, name: `${product.name} ${dice.between(1, 99)}`, till: { price: true, name: true } };
  }
  const vatRateBasisPoints = orderItemVatRateToBasisPoints(product.vatRatePercent!);
  return { ...dish, unitPriceCents: product.priceCents, vatRateBasisPoints };
}

export const modifiersFor = (db: LocalDb, productId: string, dice: Dice): ModifierChoice[] =>
  someModifiers(
    readProducts(db, HOUSE).find(({ id }) => id === productId)!,
    dice,
  );

const someModifiers = ({ modifierGroups }: CatalogProduct, dice: Dice): ModifierChoice[] =>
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
