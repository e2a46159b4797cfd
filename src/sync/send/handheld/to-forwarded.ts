import { orderItemVatRateToBasisPoints } from '../../../domain/money/vat-basis-points';
import { priceOfDish } from '../../../domain/order-lines/dish-price';
import { productAtChannelPrice } from '../../../store/catalogue/readers/product-at-channel-price';
import type { CatalogProduct } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import { readOrder } from '../../../store/orders/work-order';
import { readItem } from '../../../store/orders/work-order-item';
import type { ModifierChoice } from '../../gestures/lines/line-gesture';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import type { ForwardedCommand, ForwardedLine } from './forwarded-command';

/** How a tap on the product sells it: what it asks for has no price yet, and one that is off sells no more. */
export type ProductPrice = (
  product: CatalogProduct,
) =>
  | { kind: 'add' | 'askName'; unitPriceCents: number; vatRateBasisPoints: number }
  | { kind: 'askPrice'; vatRateBasisPoints: number }
  | { kind: 'off' };

interface Sender {
  actorUserId: string;
  signerToken?: string;
  productPrice: ProductPrice;
}

export function toForwarded(
  db: LocalDb,
  { id, kind, orderId, occurredAt, variables: json }: QueuedCommand,
  { actorUserId, signerToken, productPrice }: Sender,
): ForwardedCommand {
  const variables = JSON.parse(json) as Record<string, unknown>;
  const sellsProduct = kind === 'addOrderItem' || kind === 'setOrderItemModifiers';
  const line = sellsProduct ? lineOf(db, orderId, variables, productPrice) : null;
  return {
    id,
    kind,
    orderId,
    variables,
    occurredAt,
    actorUserId,
    ...(line && { line }),
    ...(signerToken !== undefined && { signerToken }),
  };
}

/** Null when this catalogue no longer sells the product: then the mother's alone counts. */
function lineOf(
  db: LocalDb,
  orderId: string | null,
  { id, modifierOptionIds }: Record<string, unknown>,
  productPrice: ProductPrice,
): ForwardedLine | null {
  const order = orderId === null ? null : readOrder(db, orderId);
  const item = typeof id === 'string' ? readItem(db, id) : null;
  if (!order || !item?.productId) return null;
  const product = productAtChannelPrice(db, order, item.productId);
  const price = product && productPrice(product);
  if (!price || price.kind === 'off') return null;
  const modifiers = Array.isArray(modifierOptionIds) ? modifiersOf(product, modifierOptionIds) : [];
  const unitPriceCents = price.kind === 'askPrice' ? item.unitPriceCents : price.unitPriceCents;
  return {
    name: product.name,
    ...priceOfDish(product, modifiers, { unitPriceCents, vatRateBasisPoints: price.vatRateBasisPoints }),
    modifiers,
  };
}

function modifiersOf({ modifierGroups }: CatalogProduct, optionIds: readonly unknown[]): ModifierChoice[] {
  const options = modifierGroups.flatMap((group) => group.options);
  return optionIds.flatMap((optionId) => {
    const option = options.find(({ id }) => id === optionId);
    if (!option?.productId) return [];
    const { id, productId, name, priceCents, vatRatePercent } = option;
    const vatRateBasisPoints = orderItemVatRateToBasisPoints(vatRatePercent);
    return [{ optionId: id, productId, name, unitPriceCents: priceCents, vatRateBasisPoints }];
  });
}
