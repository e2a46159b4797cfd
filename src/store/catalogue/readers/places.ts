import type { LocalDb } from '../../local-db';
import { readCatalogAs } from '../catalogue-store';
import { byNumber } from './by-number';

const bySortOrder = byNumber('sortOrder');

export const readFloors = (db: LocalDb, locationId: string) =>
  readCatalogAs(db, 'floor', locationId, 'floors', bySortOrder);

export const readTables = (db: LocalDb, locationId: string) =>
  readCatalogAs(db, 'table', locationId, 'tables', bySortOrder);

export const readDeliveryZones = (db: LocalDb, locationId: string) =>
  readCatalogAs(db, 'deliveryZone', locationId, 'delivery zones', bySortOrder);
