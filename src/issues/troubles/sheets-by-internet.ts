import { guestOf } from '../../card/alerts/charged-guest';
import type { Trouble } from '../../domain/troubles/trouble';
import { readLocationHub } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readItem } from '../../store/orders/work-order-item';
import { isHandheldDevice, readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';
import { inputOf } from '../../sync/outbox/queue/queued-command';
import { sentByInternet } from '../../sync/outbox/queue/outbox-queries';

/** A handheld that walks from one antenna to the next is back by then. */
const BACK_WITHIN_MS = 8000;

/**
 * The dishes that this handheld has sent by the internet since it lost its mother till, where she is the one that prints them:
 * if she is off, nobody in the kitchen knows of them. Where another till prints, a missing mother till is no trouble.
 */
export function sheetsByInternet(db: LocalDb, lostAtMs: number | null, nowMs: number): Trouble[] {
  if (lostAtMs === null || !isHandheldDevice(db)) return [];
  const hub = readLocationHub(db, readSelectedLocationId(db) ?? '')?.orderTicketHubTerminalId ?? null;
  if (hub !== null && hub !== readSelectedTerminalId(db)) return [];
  return sentByInternet(db, new Date(lostAtMs).toISOString())
    .filter(({ updatedAt }) => nowMs - Date.parse(updatedAt) >= BACK_WITHIN_MS)
    .map(({ id, orderId, variables }) => {
      const { itemIds = [] } = inputOf<{ itemIds: string[] }>({ variables });
      const dishes = itemIds.map((itemId) => readItem(db, itemId)).filter((dish) => dish?.parentId === null);
      const what = dishes.map((dish) => `${dish!.quantity} ${dish!.name}`).join(', ') || null;
      const why = 'La cassa che stampa le comande non risponde: controlla che sia accesa.';
      const guest = guestOf(db, orderId) ?? 'Un ordine';
      return { kind: 'sheet', id, orderId, guest, amountCents: null, what, why, concerns: null };
    });
}
