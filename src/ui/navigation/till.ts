import { createContext, use } from 'react';
import type { LocalDb } from '../../store/local-db';
import type { SyncEngine } from '../../sync/engine/sync-engine';

/** What every page works with, and where. */
export interface TillAtHand {
  db: LocalDb;
  engine: SyncEngine;
  /** Empty until somebody has chosen where to work. */
  locationId: string;
}

const Till = createContext<TillAtHand | null>(null);

/** Stands around everything that is drawn once the till's database is open. */
export const TillProvider = Till.Provider;

export function useTill(): TillAtHand {
  const till = use(Till);
  if (!till) throw new Error('No TillProvider stands above this page');
  return till;
}
