import { useSyncExternalStore } from 'react';
import type { LocalDb } from '../../store/local-db';
import { hasUnsettledCommands } from '../../sync/outbox/queue/outbox-queries';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';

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
export function useOnlineBlock(orderId: string): string | null {
  const { subscribe, status } = useTill().engine;
  const online = useSyncExternalStore(subscribe, () => status().online);
  return useStored((db) => onlineBlock(db, orderId, online), [orderId, online]);
}
