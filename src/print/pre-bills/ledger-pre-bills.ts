import { parseJson } from '../../domain/json';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { isCourtesyCopyPayload } from '../../printers/copies/copy-payload';
import { readPrinters } from '../../store/catalogue/readers/printers';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerPendingCopies } from '../ledger/ledger-reads';
import { LEDGER_REASON_INTERRUPTED } from '../ledger/ledger-reasons';
import { publishLedgerPreBills, resetPreBillAlerts, type PreBillLedgerState } from './pre-bill-alert';

/** By what the printer answered last. */
const CAUSES: Partial<Record<string, PreBillLedgerState['cause']>> = {
  out_of_paper: 'out_of_paper',
  bluetooth_disabled: 'bluetooth_off',
  sent_unconfirmed: 'unconfirmed',
};

export function isDeliveryNotePreBill({ payload }: Pick<PrintLedgerEntry, 'payload'>): boolean {
  const copy = parseJson(payload);
  return isCourtesyCopyPayload(copy) && copy.copyKind === 'prebill' && copy.deliveryNote === true;
}

/** Null while none waits, or none of them has failed yet. */
export function readLedgerPreBills(db: LocalDb): PreBillLedgerState | null {
  const waiting = ledgerPendingCopies(db).filter(isDeliveryNotePreBill);
  const failed = waiting.find(({ error }) => error !== null && error !== LEDGER_REASON_INTERRUPTED);
  if (!failed) return null;
  const printer = readPrinters(db, readSelectedLocationId(db) ?? '').find(({ id }) => id === failed.printerId);
  return { waiting: waiting.length, cause: CAUSES[failed.error!] ?? 'no_answer', printer: printer?.name ?? null };
}

/** Tells of them for as long as the till prints. Answers what ends it. */
export function watchPreBills(db: LocalDb): () => void {
  const stored = new StoredRead(db);
  const look = () => {
    try {
      publishLedgerPreBills(stored.read(readLedgerPreBills));
    } catch (error) {
      log.warn('avviso del preconto: registro non leggibile', messageOf(error));
    }
  };
  look();
  const stopFollowing = stored.follow(look);
  return () => {
    stopFollowing();
    resetPreBillAlerts();
  };
}
