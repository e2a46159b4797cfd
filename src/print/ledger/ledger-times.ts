import type { LocalDb } from '../../store/local-db';
import { readSetting, writeSetting } from '../../store/settings/settings';
import { readClockSkewMs } from '../fiscal/job-age';

const STAMPS = ['job_at', 'admitted_at', 'updated_at', 'completed_at', 'digital_copy_pending_since'] as const;
const CLOCK = 'ledgerClock';
const RIGHT_ENOUGH_MS = 60_000;

/** The ledger's stamps from `since` on. */
export const ledgerStampsSince = (db: LocalDb, since: string): string[] =>
  db
    .all<{ stamp: string }>(
      `SELECT DISTINCT value AS stamp FROM print_ledger, json_each(json_array(${STAMPS.join()}))
        WHERE updated_at >= ?1 AND value >= ?1`,
      [since],
    )
    .map(({ stamp }) => stamp);

/** Puts right what the ledger has stamped from `since` on, while the till's clock was wrong. `known` were right before. */
export function correctLedgerTimes(db: LocalDb, byMs: number, since = '', known: readonly string[] = []): void {
  const right = (stamp: string) =>
    `${stamp} = CASE WHEN ${stamp} >= ?1 AND ${stamp} NOT IN (SELECT value FROM json_each(?3))
      THEN strftime('%Y-%m-%dT%H:%M:%fZ', ${stamp}, ?2) ELSE ${stamp} END`;
  db.run(`UPDATE print_ledger SET ${STAMPS.map(right).join()} WHERE updated_at >= ?1`, [
    since,
    `${byMs / 1000} seconds`,
    JSON.stringify(known),
  ]);
}

/** The till used to stamp its ledger by the device's own clock. What still waits counts from when it was taken on. */
export function adoptHouseTime(db: LocalDb): void {
  if (readSetting(db, CLOCK) !== null) return;
  const skewMs = readClockSkewMs(db) ?? 0;
  db.transaction(() => {
    if (Math.abs(skewMs) > RIGHT_ENOUGH_MS) {
      db.run(`UPDATE print_ledger SET job_at = created_at WHERE status NOT IN ('completed', 'cleared')`);
      correctLedgerTimes(db, -skewMs);
    }
    writeSetting(db, CLOCK, 'house');
  });
}
