import { DAY_MS } from '../../domain/time/time-zone';
import {
  clearReceiptsTakenOver,
  readReceiptsTakenOverAt,
  writeReceiptsTakenOverAt,
} from '../../store/settings/session-choice';
import { houseInstant, houseNow, isHouseTimeSure } from '../../store/server-clock';
import { drivenFiscalPrinters } from '../fiscal/printers/own-printers';
import { ledgerEntry } from '../ledger/ledger-reads';
import { noteOwedReceipt, owedReceipts, settleOwedReceipt } from '../ledger/owed-receipts';
import type { ReceiptServer } from '../stack/print-stack-deps';
import type { StackCore } from '../stack/stack-core';

/** The device before may be at work still, and tells of what it has printed. */
const REPORTS_WITHIN_MS = 5 * 60_000;

const TAKEN_ON_BEFORE = {
  reason: 'l’aveva in mano il dispositivo usato prima per questa cassa',
  advice: 'Guarda se è uscito, e decidi da quel dispositivo',
};

/**
 * Receipts that the device before had taken on came out there, or nowhere: the cloud hands them to nobody else. Whoever has its
 * place hears of each that still has no number. A till without printers leaves its receipts to the hub, which prints them.
 */
export async function noteReceiptsTakenOver(
  core: Pick<StackCore, 'db' | 'locationId' | 'terminalId'>,
  cloud: ReceiptServer,
): Promise<void> {
  const { db, locationId } = core;
  const takenOverAt = Date.parse(readReceiptsTakenOverAt(db) ?? '');
  const agoMs = houseNow().getTime() - takenOverAt;
  // The clock was ahead then. Until that day came, all that waits here would count as from before.
  if (agoMs < 0 && isHouseTimeSure()) writeReceiptsTakenOverAt(db, houseInstant());
  if (!(agoMs >= REPORTS_WITHIN_MS)) return;
  const unprinted = drivenFiscalPrinters(core).length > 0 ? await cloud.withoutNumber(locationId) : [];
  const left = unprinted.filter(({ paymentId, createdAt }) => {
    const ageMs = takenOverAt - Date.parse(createdAt);
    return ageMs >= 0 && ageMs < DAY_MS && ledgerEntry(db, paymentId) === null;
  });
  db.transaction(() => {
    for (const { paymentId: id, amountCents, createdAt: jobAt } of left) {
      noteOwedReceipt(db, { id, amountCents, jobAt, ...TAKEN_ON_BEFORE });
    }
    clearReceiptsTakenOver(db);
  });
}

/** Another till, or the device before, has printed them after all. */
export async function settleOwedReceipts(
  { db, locationId }: Pick<StackCore, 'db' | 'locationId'>,
  cloud: ReceiptServer,
): Promise<void> {
  const ids = owedReceipts(db).map(({ id }) => id);
  if (ids.length === 0) return;
  for (const { paymentId, kind, status } of await cloud.receiptStates(locationId, ids)) {
    if (kind === 'sale' && status !== 'pending') settleOwedReceipt(db, paymentId);
  }
}
