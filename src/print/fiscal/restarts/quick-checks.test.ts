import { expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { RtCounters } from '../../../printers/fiscal/readings/records';
import { ledgerMarkNeedsCheck } from '../../ledger/ledger-moves';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { recordJob } from '../../ledger/record-job';
import { createStackCore } from '../../stack/stack-core';
import { newFiscalTill, receiptOf, TILL } from '../fiscal-fixtures';
import { createQuickChecks } from './quick-checks';

const BEFORE: RtCounters = {
  zNumber: 13,
  lastDoc: 40,
  count: 40,
  totalCents: 90_000,
  voidCents: 0,
  refundCents: 0,
  closures: 12,
  needsClosure: false,
  rtDateTime: '2026-03-05T21:10:00',
};
const WITH_THE_RECEIPT = { ...BEFORE, lastDoc: 41, count: 41, totalCents: 91_700 };

it.each([
  ['comes out late', WITH_THE_RECEIPT, 'needs_check'],
  ['never came out', BEFORE, 'queued'],
])('prints again only a receipt that is still missing a little later: one that %s', async (_what, later, status) => {
  vi.spyOn(log, 'info').mockReturnValue();
  const db = newFiscalTill([]);
  recordJob(db, receiptOf('dinner'));
  ledgerMarkNeedsCheck(db, 'dinner', 'nessuna risposta');
  let counters = BEFORE;
  const sleep = async () => void (counters = later);
  const parts = { db, ...TILL, enqueue: async () => {}, sleep, isStopped: () => false };
  const checks = createQuickChecks(createStackCore(parts, { send: async () => ({ ok: true }) }));
  checks.doubt('rt', 'dinner', BEFORE);
  await checks.settle({ readCounters: async () => counters } as FiscalAdapter, 'rt');
  expect(ledgerEntry(db, 'dinner')!.status).toBe(status);
});
