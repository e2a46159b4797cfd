import type { LocalDb } from '../../local-db';
import { readCatalog } from '../catalogue-store';

export const readReceiptProvider = (db: LocalDb, locationId: string) =>
  readCatalog(db, 'receiptProvider', locationId)[0]?.receiptProvider ?? null;

export const readEmitterHeader = (db: LocalDb, locationId: string) =>
  readCatalog(db, 'emitterHeader', locationId)[0]?.header ?? null;
