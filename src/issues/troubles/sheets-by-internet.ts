import { guestOf } from '../../card/alerts/charged-guest';
import type { Trouble } from '../../domain/troubles/trouble';
import { isJobTooOld } from '../../print/fiscal/job-age';
import { readPrinters } from '../../store/catalogue/readers/printers';
import { readLocationHub } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readItem } from '../../store/orders/work-order-item';
import { isHandheldDevice, readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../store/settings/settings';
import { currentLinkState } from '../../sync/link-state';
import { inputOf } from '../../sync/outbox/queue/queued-command';
import { sentByInternet } from '../../sync/outbox/queue/outbox-queries';

/** A handheld that walks from one antenna to the next is back by then. */
const BACK_WITHIN_MS = 8000;

/** Since when this handheld goes without its mother till, also through a restart; null beside her. */
export function motherLostAt(db: LocalDb, nowMs: number): number | null {
  const noted = readSetting(db, SETTING_KEYS.motherLostAt);
  if (!isHandheldDevice(db) || currentLinkState() === 'mother') {
    if (noted !== null) clearSetting(db, SETTING_KEYS.motherLostAt);
    return null;
  }
  if (noted === null) writeSetting(db, SETTING_KEYS.motherLostAt, String(nowMs));
  return Number(noted ?? nowMs);
}

/**
 * The dishes that this handheld has sent by the internet since it lost its mother till, where she is the one that prints them:
 * if she is off, nobody in the kitchen knows of them. Where another till prints, a missing mother till is no trouble.
 */
export function sheetsByInternet(
  db: LocalDb,
  lostAtMs: number | null,
  nowMs: number,
  isMotherOff: (forMs: number) => boolean,
): Trouble[] {
  if (lostAtMs === null) return [];
  const locationId = readSelectedLocationId(db) ?? '';
  const hub = readLocationHub(db, locationId)?.orderTicketHubTerminalId ?? null;
  if ((hub !== null && hub !== readSelectedTerminalId(db)) || readPrinters(db, locationId).length === 0) return [];
  return sentByInternet(db, new Date(lostAtMs).toISOString())
    .filter(({ updatedAt }) => nowMs - Date.parse(updatedAt) >= BACK_WITHIN_MS)
    .filter(({ updatedAt }) => !isJobTooOld(updatedAt, new Date(nowMs)))
    .flatMap(({ id, orderId, variables, updatedAt }) => {
      const { itemIds } = inputOf<{ itemIds?: string[] }>({ variables });
      const lines = itemIds?.flatMap((itemId) => readItem(db, itemId) ?? []);
      // Covers and courses are nobody's to cook.
      const dishes = lines?.filter(
        ({ parentId, primaryDepartmentIds }) => !parentId && primaryDepartmentIds.length > 0,
      );
      if (dishes?.length === 0 || !isMotherOff(nowMs - Date.parse(updatedAt))) return [];
      const what = dishes?.map(({ quantity, name }) => `${quantity} ${name}`).join(', ') ?? null;
      const why = 'La cassa che stampa le comande non risponde: controlla che sia accesa.';
      const guest = guestOf(db, orderId) ?? 'Un ordine';
      return { kind: 'sheet', id, orderId, guest, amountCents: null, what, why, concerns: null };
    });
}
