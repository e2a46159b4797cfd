import { isFlag, isText, listOf, recordOf } from '../../../../domain/json-shape';
import { priceOfDish } from '../../../../domain/order-lines/dish-price';
import { productPick } from '../../../../menu/product-pick';
import { productAtChannelPrice } from '../../../../store/catalogue/readers/product-at-channel-price';
import type { CatalogProduct } from '../../../../store/catalogue/records';
import type { LocalDb } from '../../../../store/local-db';
import type { WorkOrder } from '../../../../store/orders/work-order';
import { entryOf } from '../../../../sync/gestures/lines/chosen-modifiers';
import type { LineGesture, ModifierChoice } from '../../../../sync/gestures/lines/line-gesture';
import type { ForwardedLine } from '../../../../sync/send/handheld/forwarded-command';
import {
  ifGiven,
  InvalidForwardedCommand,
  isPrice,
  isVatRate,
  priceIn,
  quantityIn,
  textIn,
  textsIn,
  vatRateIn,
  type Variables,
} from './forwarded-fields';

/** What the two catalogues say of a product: this till's, and what the handheld sent along of its own. */
interface KnownProduct {
  here: CatalogProduct | null;
  there: ForwardedLine | null;
}

export function productKnown(db: LocalDb, order: WorkOrder, productId: string, line: unknown): KnownProduct {
  return { here: productAtChannelPrice(db, order, productId) ?? null, there: isLine(line) ? line : null };
}

export function forwardedDish(db: LocalDb, order: WorkOrder, variables: Variables, line: unknown): LineGesture {
  const productId = textIn(variables, 'productId');
  const known = productKnown(db, order, productId, line);
  const modifiers = modifiersChosen(known, textsIn(variables, 'modifierOptionIds'));
  const product = known.here ? soldHere(known.here, modifiers) : soldThere(productId, known.there);
  const unitPriceCents = ifGiven(priceIn, variables, 'unitPriceCents');
  const name = ifGiven(textIn, variables, 'name');
  const vatRate = ifGiven(vatRateIn, variables, 'vatRate');
  const price = unitPriceCents ?? product.unitPriceCents;
  if (price === undefined) throw new InvalidForwardedCommand('askPrice without unitPriceCents');
  return {
    orderId: order.id,
    productId,
    name: name ?? product.name,
    unitPriceCents: price,
    vatRateBasisPoints: vatRate ?? product.vatRateBasisPoints,
    quantity: quantityIn(variables, 'quantity'),
    modifiers,
    parentHasOwnPrice: product.parentHasOwnPrice,
    till: { price: unitPriceCents !== undefined, vatRate: vatRate !== undefined, name: name !== undefined },
    courseItemId: ifGiven(textIn, variables, 'courseItemId'),
  };
}

type SoldProduct = Omit<ForwardedLine, 'modifiers' | 'unitPriceCents'> & { unitPriceCents?: number };

function soldHere(product: CatalogProduct, modifiers: readonly ModifierChoice[]): SoldProduct {
  const pick = productPick(product);
  if (pick.kind === 'off') throw new InvalidForwardedCommand(`product ${product.id} has no price`);
  const { name } = product;
  return pick.kind === 'askPrice'
    ? { name, vatRateBasisPoints: pick.vatRateBasisPoints, parentHasOwnPrice: true }
    : { name, ...priceOfDish(product, modifiers, pick) };
}

function soldThere(productId: string, line: ForwardedLine | null): SoldProduct {
  if (!line) throw new InvalidForwardedCommand(`product ${productId} unknown here, no line`);
  return line;
}

export function modifiersChosen({ here, there }: KnownProduct, optionIds: readonly string[]): ModifierChoice[] {
  const options = here?.modifierGroups.flatMap((group) => group.options) ?? [];
  return optionIds.map((optionId) => {
    const option = options.find(({ id }) => id === optionId);
    if (option) return entryOf(option);
    const sent = there?.modifiers.find((modifier) => modifier.optionId === optionId);
    if (!sent) throw new InvalidForwardedCommand(`option ${optionId} unknown here`);
    return sent;
  });
}

const PRICED = { name: isText, unitPriceCents: isPrice, vatRateBasisPoints: isVatRate };

const isModifier = recordOf({ ...PRICED, optionId: isText, productId: isText });

const isLineShaped = recordOf<ForwardedLine>({ ...PRICED, parentHasOwnPrice: isFlag, modifiers: listOf(isModifier) });

const isLine = (value: unknown): value is ForwardedLine => isLineShaped(value);
