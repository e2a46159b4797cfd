import { expect, it } from 'vitest';
import { newTillDb } from '../../store/orders/order-fixtures';
import { ledgerCounts } from '../ledger/ledger-reads';
import { createLedgerPurge } from './purge-ledger';
import { createStackCore } from './stack-core';

it.each([
  { stopsAfter: Infinity, deleted: 1200 },
  { stopsAfter: 2, deleted: 1000 },
])('purges step by step, for as long as the till prints: $deleted', async ({ stopsAfter, deleted }) => {
  const db = newTillDb();
  db.run(
    `WITH RECURSIVE sheet (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM sheet WHERE n < 1200)
      INSERT INTO print_ledger (id, kind, subject_id, status, payload, job_at, created_at, updated_at, completed_at)
        SELECT n, 'course', n, 'completed', '{}', '', '', '', '2026-03-01T12:00:00.000Z' FROM sheet`,
  );
  let steps = 0;
  const parts = { db, locationId: 'l', terminalId: 't', sleep: async () => {}, enqueue: async () => {} };
  const core = createStackCore(
    { ...parts, isStopped: () => steps++ >= stopsAfter },
    { send: async () => ({ ok: true }) },
  );
  const purge = createLedgerPurge(core);
  expect(await Promise.all([purge(), purge()])).toEqual([deleted, deleted]);
  expect(ledgerCounts(db).completed).toBe(1200 - deleted);
});
