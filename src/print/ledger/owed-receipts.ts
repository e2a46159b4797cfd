import { parseJson } from '../../domain/json';
import type { LocalDb } from '../../store/local-db';
import { settingKeyFor } from '../../store/settings/setting-keys';
import { clearSetting, writeSetting } from '../../store/settings/settings';

/** The receipt of a payment taken here that no printer of this till has taken on. */
export interface OwedReceipt {
  /** The payment's. */
  id: string;
  amountCents: number;
  /** When the guest paid. */
  jobAt: string;
  reason: string;
  /** What helps, where no other till can print it. */
  advice?: string;
}

const keyOf = (paymentId: string) => settingKeyFor('owedReceipt', paymentId);

export const noteOwedReceipt = (db: LocalDb, receipt: OwedReceipt): void =>
  writeSetting(db, keyOf(receipt.id), JSON.stringify(receipt));

/** It's in the ledger by now, or somebody has seen to it. */
export const settleOwedReceipt = (db: LocalDb, paymentId: string): void => clearSetting(db, keyOf(paymentId));

export const owedReceipts = (db: LocalDb): OwedReceipt[] =>
  db
    .all<{ value: string }>('SELECT value FROM local_setting WHERE key GLOB ?', [`${keyOf('')}*`])
    .flatMap(({ value }) => (parseJson(value) as OwedReceipt | null) ?? []);
