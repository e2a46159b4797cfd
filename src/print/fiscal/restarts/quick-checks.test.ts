import { expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { RtCounters } from '../../../printers/fiscal/readings/records';
import { ledgerMarkNeedsCheck, ledgerMarkPrinting } from '../../ledger/ledger-moves';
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
  serialNumber: '99MEY012345',
};
const WITH_THE_RECEIPT = { ...BEFORE, lastDoc: 41, count: 41, totalCents: 91_700 };

it.each<[string, { later?: RtCounters; printerId?: string; isStopped?: boolean }, string]>([
  ['comes out late', { later: WITH_THE_RECEIPT }, 'completed'],
  ['never came out', {}, 'queued'],
  ['another printer may have issued since', { printerId: 'other' }, 'needs_check'],
  ['had no time to come out before the till was closed', { isStopped: true }, 'needs_check'],
])('prints again only a receipt that is still missing a little later: one that %s', async (_what, receipt, status) => {
  const { later = BEFORE, printerId = 'rt', isStopped = false } = receipt;
  vi.spyOn(log, 'info').mockReturnValue();
  const db = newFiscalTill([]);
  recordJob(db, receiptOf('dinner'));
  ledgerMarkPrinting(db, 'dinner', printerId);
  ledgerMarkNeedsCheck(db, 'dinner', 'nessuna risposta');
  let counters = BEFORE;
  const sleep = async () => void (counters = later);
  const parts = { db, ...TILL, enqueue: async () => {}, sleep, isStopped: () => isStopped };
  const checks = createQuickChecks(createStackCore(parts, { send: async () => ({ ok: true }) }));
  checks.doubt('rt', 'dinner', BEFORE);
  await checks.settle({ readCounters: async () => counters } as FiscalAdapter, 'rt');
  expect(ledgerEntry(db, 'dinner')!.status).toBe(status);
});
