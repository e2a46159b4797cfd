import type { LocalDb } from '../store/local-db';
import { IN_FLIGHT } from './ledger/card-tx';

/** A card may be charged at this moment: nothing may take the till away from under it. */
export const cardTxInFlight = (db: LocalDb): boolean =>
  db.all(`SELECT 1 FROM card_tx WHERE ${IN_FLIGHT} LIMIT 1`).length > 0;
