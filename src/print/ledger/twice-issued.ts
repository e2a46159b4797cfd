import { parseJson } from '../../domain/json';
import type { LocalDb } from '../../store/local-db';
import { settingKeyFor } from '../../store/settings/setting-keys';
import { clearSetting, writeSetting } from '../../store/settings/settings';
import type { PrintLedgerEntry } from './ledger-entry';

// A printer took the receipt and never answered, and meanwhile another one has issued it: there may be two for one payment.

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
