import { isPriceReplaced } from '../../domain/order-lines/dish-price';
import { isPricedByItsOption } from '../../menu/product-pick';
import type { PosChannel } from '../../store/catalogue/kinds';
import { readProducts } from '../../store/catalogue/readers/products';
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
  const products = readProducts(db, order.locationId, order.channel as PosChannel);
  const product = products.find(({ id }) => id === line.productId);
  if (product === undefined) return false;
  const chosen = chosenModifiers(line, readItems(db, line.orderId), product).filter((choice) => choice !== null);
  return isPricedByItsOption(product) || isPriceReplaced(product, chosen);
}
