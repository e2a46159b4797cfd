import { isPriceReplaced } from '../../domain/order-lines/dish-price';
import { isPricedByItsOption } from '../../menu/product-pick';
import { productAtChannelPrice } from '../../store/catalogue/readers/product-at-channel-price';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import { readItem, readItems } from '../../store/orders/work-order-item';
import { chosenModifiers } from '../../sync/gestures/lines/chosen-modifiers';

/** The rule against a price on these lines that the catalogue knows of: one of them costs what its option costs. */
export const priceChangeRefusalFromCatalog = (
  db: LocalDb,
  lineIds: readonly string[],
): 'item_priced_by_option' | null =>
  lineIds.some((id) => isLinePricedByItsOption(db, id)) ? 'item_priced_by_option' : null;

function isLinePricedByItsOption(db: LocalDb, lineId: string): boolean {
  const line = readItem(db, lineId);
  const order = line && readOrder(db, line.orderId);
  if (!order || line.parentId !== null || line.productId === null) return false;
  const product = productAtChannelPrice(db, order, line.productId);
  if (product === undefined) return false;
  const chosen = chosenModifiers(line, readItems(db, line.orderId), product).filter((choice) => choice !== null);
  return isPricedByItsOption(product) || isPriceReplaced(product, chosen);
}
