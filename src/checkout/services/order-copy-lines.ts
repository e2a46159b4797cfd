import { vatBreakdownFromGross } from '../../domain/money/vat';
import { groupIdenticalLines, type LineEntry } from '../../domain/order-lines/line-groups';
import { lineIdentityKey } from '../../domain/order-lines/line-identity';
import { computeLineTotals } from '../../domain/order-lines/order-totals';
import { buildResidualByRate } from '../../domain/payments/allocation/residual-by-rate';
import type { CopyLine } from '../../printers/copies/copy-request';
import { catalogueRead } from '../../store/catalogue/catalogue-memo';
import { readProducts } from '../../store/catalogue/readers/products';
import type { LocalDb } from '../../store/local-db';
import { toTotalsItem } from '../../store/orders/order-totals';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { buildOrderLines, type DiscountTotalLine } from '../../sync/gestures/lines/register-lines';
import { soldByRate } from '../rules/local-residual';

/** The order as the guest reads it: identical dishes in one line with their modifiers, all discounts in another. */
export function orderCopyLines(db: LocalDb, locationId: string, orderId: string): CopyLine[] {
  const items = readItems(db, orderId);
  const itemOf = new Map(items.map((item) => [item.id, item]));
  const totals = computeLineTotals(items.map(toTotalsItem));
  const names = readInternalNames(db, locationId);

  const dishes: LineEntry<WorkOrderItem, WorkOrderItem>[] = [];
  let discount: DiscountTotalLine | null = null;
  for (const line of buildOrderLines(items)) {
    if (line.kind === 'discount') discount = line;
    else if (line.type !== 'course') {
      dishes.push({ parent: itemOf.get(line.id)!, children: line.modifiers.map(({ id }) => itemOf.get(id)!) });
    }
  }

  const lines = groupIdenticalLines(dishes, copyKey).map(({ parent, sourceIds }): CopyLine => {
    const product = parent.productId === null ? undefined : names.get(parent.productId);
    return {
      description: product?.name === parent.name ? product.internalName : parent.name,
      quantity: parent.quantity,
      grossCents: sourceIds.reduce((sum, id) => sum + Number(totals.get(id)), 0),
      vatRate: parent.vatRateBasisPoints,
    };
  });
  if (discount) lines.push(discountLine(discount, itemOf));
  return lines;
}

/** The name counts too: the operator may have named two dishes of one product differently. */
const copyKey = ({ parent, children }: LineEntry<WorkOrderItem, WorkOrderItem>) =>
  parent.name + lineIdentityKey({ ...parent, vatRate: parent.vatRateBasisPoints }, children, { withCourse: false });

function discountLine(
  { signedAmountCents, itemIds }: DiscountTotalLine,
  itemOf: ReadonlyMap<string, WorkOrderItem>,
): CopyLine {
  const rates = new Set(itemIds.map((id) => itemOf.get(id)!.vatRateBasisPoints));
  const [vatRate] = rates;
  return {
    description: 'Sconto',
    quantity: 1,
    grossCents: signedAmountCents,
    ...(rates.size === 1 && { vatRate }),
  };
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
