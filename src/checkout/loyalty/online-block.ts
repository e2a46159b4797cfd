import { useSyncExternalStore } from 'react';
import type { LocalDb } from '../../store/local-db';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { hasUnsettledCommands } from '../../sync/outbox/queue/outbox-queries';

export const OFFLINE_REASON =
  'Senza connessione: punti, premi, coupon e gift card si usano quando la cassa torna in linea.';
export const PENDING_REASON = 'Questo ordine ha modifiche ancora da inviare: aspetta che partano, poi riprova.';

/**
 * Why points, coupons and gift cards can't be used on the order now, or null. The cloud takes them off the order as it
 * knows it, so it has to know all of it.
 */
export function onlineBlock(db: LocalDb, orderId: string, online: boolean): string | null {
  if (!online) return OFFLINE_REASON;
  return hasUnsettledCommands(db, orderId) ? PENDING_REASON : null;
}

/** The same for what stays on the screen while the last changes leave. */
export const useOnlineBlock = (
  { subscribe, status }: Pick<SyncEngine, 'status' | 'subscribe'>,
  db: LocalDb,
  orderId: string,
): string | null => useSyncExternalStore(subscribe, () => onlineBlock(db, orderId, status().online));
