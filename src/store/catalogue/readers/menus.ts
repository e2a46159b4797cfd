import type { LocalDb } from '../../local-db';
import { catalogueRead } from '../catalogue-memo';
import { readCatalog, readCatalogAs } from '../catalogue-store';
import { catalogKindFor, TILL_CHANNEL, type PosChannel } from '../kinds';
import type { CatalogCategory } from '../records';
import { byNumber } from './by-number';

const byPosition = byNumber('position');

export const readMenus = (db: LocalDb, locationId: string, channel: PosChannel = TILL_CHANNEL) =>
  readCatalogAs(db, catalogKindFor('menu', channel), locationId, 'menus', byPosition);

export const readCategories = (db: LocalDb, locationId: string, channel: PosChannel = TILL_CHANNEL) =>
  readCatalogAs(db, catalogKindFor('category', channel), locationId, 'categories', (categories) =>
    byPosition(categories.map(withMenuIds)),
  );

export const readCategoriesOfMenu = (
  db: LocalDb,
  locationId: string,
  menuId: string,
  channel: PosChannel = TILL_CHANNEL,
): readonly CatalogCategory[] =>
  catalogueRead(db, catalogKindFor('category', channel), locationId, `categories of ${menuId}`, () =>
    readCategories(db, locationId, channel).filter(({ menuIds }) => menuIds.includes(menuId)),
  );

/** Earlier tills stored a category once for each menu. */
function withMenuIds(category: CatalogCategory & { menuId?: string }): CatalogCategory {
  if (category.menuIds) return category;
  const { menuId, ...rest } = category;
  return { ...rest, menuIds: menuId === undefined ? [] : [menuId] };
}

export const readCover = (db: LocalDb, locationId: string) => readCatalog(db, 'cover', locationId)[0] ?? null;

export const readCourseMarkers = (db: LocalDb, locationId: string) =>
  readCatalogAs(db, 'courseMarker', locationId, 'course markers', byPosition);

export const readVatRates = (db: LocalDb, locationId: string) =>
  readCatalogAs(db, 'vatRate', locationId, 'VAT rates', byNumber('basisPoints'));
