import { vatBreakdownFromGross } from '../../domain/money/vat';
import { aggregateDiscountLines } from '../../domain/order-lines/discount-lines';
import { groupIdenticalLines, standsAlone } from '../../domain/order-lines/line-groups';
import { lineIdentityKey } from '../../domain/order-lines/line-identity';
import { grossCentsOf, nameOnPaper, soldDishes, type SoldDish } from '../../domain/order-lines/sold-dish';
import { buildResidualByRate } from '../../domain/payments/allocation/residual-by-rate';
import type { CopyLine } from '../../printers/copies/copy-request';
import { catalogueRead } from '../../store/catalogue/catalogue-memo';
import { readProducts } from '../../store/catalogue/readers/products';
import type { LocalDb } from '../../store/local-db';
import { toTotalsItem } from '../../store/orders/order-totals';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { isShownInRegister } from '../../sync/gestures/lines/register-lines';
import { soldByRate } from '../rules/local-residual';

/** The order as the guest reads it: identical dishes in one line with their modifiers, all discounts in another. */
export function orderCopyLines(db: LocalDb, locationId: string, orderId: string): CopyLine[] {
  const items = readItems(db, orderId);
  const names = readInternalNames(db, locationId);
  const dishes = soldDishes(items).filter(({ type, dish }) => !standsAlone(type) && isShownInRegister(dish));
  const grossOf = new Map(dishes.map((sold) => [sold.id, grossCentsOf(sold)]));

  const entries = dishes.map((sold) => ({ parent: sold, children: sold.options }));
  const lines = groupIdenticalLines(entries, ({ parent }) => copyKey(parent)).map(({ parent, sourceIds }): CopyLine => {
    const { dish, quantity, vatRateBasisPoints } = parent;
    const product = dish.productId === null ? undefined : names.get(dish.productId);
    return {
      description: nameOnPaper(parent, product?.name === dish.name ? product.internalName : dish.name),
      quantity,
      grossCents: sourceIds.reduce((sum, id) => sum + grossOf.get(id)!, 0),
      vatRate: vatRateBasisPoints,
    };
  });
  return [...lines, ...discountLine(items)];
}

/** The name counts too: the operator may have named two dishes of one product differently. */
const copyKey = ({ dish, options }: SoldDish<WorkOrderItem>) =>
  dish.name + lineIdentityKey({ ...dish, vatRate: dish.vatRateBasisPoints }, options, { withCourse: false });

function discountLine(items: readonly WorkOrderItem[]): CopyLine[] {
  const discount = aggregateDiscountLines(items.map(toTotalsItem));
  if (!discount) return [];
  const { itemIds, signedAmountCents } = discount;
  const rates = new Set(items.filter(({ id }) => itemIds.includes(id)).map((item) => item.vatRateBasisPoints));
  const [vatRate] = rates;
  return [
    {
      description: 'Sconto',
      quantity: 1,
      grossCents: Number(signedAmountCents),
      ...(rates.size === 1 && { vatRate }),
    },
  ];
}

/** By product id, the products that have one. */
const readInternalNames = (db: LocalDb, locationId: string) =>
  catalogueRead(
    db,
    'product',
    locationId,
    'internal names',
    () =>
      new Map(
        readProducts(db, locationId).flatMap(({ id, name, internalName }) => {
          const short = internalName?.trim();
          return short ? [[id, { name, internalName: short }]] : [];
        }),
      ),
  );

/** The VAT in the order's total; null when a discount is larger than what its rate has sold. */
export function orderVatCents(db: LocalDb, orderId: string): number | null {
  const sold = buildResidualByRate(soldByRate(readItems(db, orderId)), []);
  if (!sold.ok) return null;
  let vatCents = 0;
  for (const [vatRate, cents] of sold.residualByRate) {
    vatCents += vatBreakdownFromGross(Number(cents), vatRate / 100).vatCents;
  }
  return vatCents;
}
