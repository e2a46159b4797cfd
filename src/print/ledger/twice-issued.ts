import { parseJson } from '../../domain/json';
import type { FiscalResult } from '../../printers/fiscal/documents/fiscal-result';
import type { LocalDb } from '../../store/local-db';
import { settingKeyFor } from '../../store/settings/setting-keys';
import { clearSetting, writeSetting } from '../../store/settings/settings';
import type { PrintLedgerEntry } from './ledger-entry';
import { ledgerFiscalRowsOn } from './ledger-reads';

// A printer took the receipt and never answered, and meanwhile it was issued once more, there by the next hub or by another
// printer: there may be two for one payment.

const keyOf = (id: string) => settingKeyFor('twiceIssued', id);

/** `receipt` is as it was while nobody knew of the other. */
export const noteTwiceIssued = (db: LocalDb, receipt: PrintLedgerEntry): void =>
  writeSetting(db, keyOf(receipt.id), JSON.stringify(receipt));

/** Somebody has seen to it. */
export const forgetTwiceIssued = (db: LocalDb, id: string): void => clearSetting(db, keyOf(id));

/** Those that somebody has yet to look for on the paper of their first printer. */
export const twiceIssued = (db: LocalDb): PrintLedgerEntry[] =>
  db
    .all<{ value: string }>('SELECT value FROM local_setting WHERE key GLOB ?', [`${keyOf('')}*`])
    .flatMap(({ value }) => (parseJson(value) as PrintLedgerEntry | null) ?? []);

/**
 * The cloud has the receipt under these numbers, on the printer that never answered for it. A printer counts what it gets: numbers
 * further on than the receipt's own turn, behind the last document that the printer did answer for, are those of a later print.
 */
export function isOfLaterPrint(
  db: LocalDb,
  { id, printerId }: PrintLedgerEntry,
  {
    zRepNumber,
    fiscalNumber,
    printerSerialNumber,
  }: Pick<FiscalResult, 'zRepNumber' | 'fiscalNumber' | 'printerSerialNumber'>,
): boolean {
  const sent = printerId === null ? [] : ledgerFiscalRowsOn(db, printerId);
  const place = sent.findIndex(({ entry }) => entry.id === id);
  const answered = sent.findLastIndex(
    ({ entry, completedBy }, at) =>
      at < place && completedBy === null && entry.fiscalNumber !== null && entry.printerSerial === printerSerialNumber,
  );
  if (answered < 0) return false;
  const last = sent[answered]!.entry;
  const isSameDay = Number(last.zRepNumber) === Number(zRepNumber);
  return Number(fiscalNumber) > (isSameDay ? Number(last.fiscalNumber) : 0) + place - answered;
}
