import { leavesOut, leftOutName } from '../../domain/catalogue/left-out';
import { catalogueRead } from '../../store/catalogue/catalogue-memo';
import { readProducts } from '../../store/catalogue/readers/products';
import type { CatalogModifierOption } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';

/**
 * The cloud may call what a guest goes without by the ingredient alone, as it calls more of it. Cooks and waiters read what
 * was asked for.
 */
export function withLeftOutNames<Snapshot extends Pick<OrderSnapshot, 'items' | 'locationId'>>(
  db: LocalDb,
  snapshot: Snapshot,
): Snapshot {
  if (!snapshot.items.some(mayLeaveOut)) return snapshot;
  const dishes = new Map(snapshot.items.map((line) => [line.id, line.productId]));
  const optionsOf = optionsOfDishes(db, snapshot.locationId);
  const items = snapshot.items.map((line) => {
    const options = mayLeaveOut(line) ? optionsOf.get(dishes.get(line.parentOrderItemId!) ?? '') : undefined;
    return options && isLeftOut(line, options) ? { ...line, name: leftOutName(line.name) } : line;
  });
  return { ...snapshot, items };
}

const mayLeaveOut = ({ parentOrderItemId, productId, name }: OrderSnapshotItem) =>
  parentOrderItemId !== null && productId !== null && !leavesOut(name);

function isLeftOut({ productId, name, unitPriceCents }: OrderSnapshotItem, options: readonly CatalogModifierOption[]) {
  const same = options.filter((option) => option.productId === productId);
  const isRemoval = ({ role }: CatalogModifierOption) => role === 'remove';
  if (!same.some((option) => isRemoval(option) && option.name === leftOutName(name))) return false;
  // Both may go by the same name: then only the price tells them apart.
  const others = same.filter((option) => !isRemoval(option) && option.name === name);
  return others.every(({ priceCents }) => priceCents !== unitPriceCents);
}

/** Of the dishes from which something may be left out. */
const optionsOfDishes = (db: LocalDb, locationId: string): ReadonlyMap<string, readonly CatalogModifierOption[]> =>
  catalogueRead(db, 'product', locationId, 'dishes that come without', () => {
    const dishes = readProducts(db, locationId).map(
      ({ id, modifierGroups }) => [id, modifierGroups.flatMap(({ options }) => options)] as const,
    );
    return new Map(dishes.filter(([, options]) => options.some(({ role }) => role === 'remove')));
  });
