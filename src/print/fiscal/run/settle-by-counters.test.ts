import { expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import {
  ledgerMarkCompleted,
  ledgerMarkNeedsCheck,
  ledgerMarkPrinting,
  ledgerMarkQueued,
} from '../../ledger/ledger-moves';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { recordJob } from '../../ledger/record-job';
import { createStackCore, type StackCore } from '../../stack/stack-core';
import { newFiscalTill, receiptOf, reportsOf, TILL } from '../fiscal-fixtures';
import { closeNeedsCheckAsEmitted, requeueNeedsCheck } from './settle-by-counters';

const NUMBERS = { fiscalNumber: '7', zRepNumber: '12', fiscalDate: '05032026', printerSerialNumber: '99MEY012345' };

function doubtful() {
  const db = newFiscalTill([]);
  const enqueue = vi.fn<StackCore['enqueue']>(async () => {});
  const parts = { db, ...TILL, enqueue, sleep: async () => {}, isStopped: () => false };
  recordJob(db, receiptOf('dinner'));
  ledgerMarkNeedsCheck(db, 'dinner', 'nessuna risposta');
  return { db, enqueue, core: createStackCore(parts, { send: async () => ({ ok: true }) }) };
}

it.each([
  ['nobody was sure of', false],
  ['somebody closed without its numbers', true],
])('reports the numbers of a receipt that %s', (_what, isClosed) => {
  const { db, core } = doubtful();
  if (isClosed) ledgerMarkCompleted(db, 'dinner');
  closeNeedsCheckAsEmitted(core, ledgerEntry(db, 'dinner')!, NUMBERS);
  expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'completed', fiscalNumber: '7', uploadError: null });
  expect(reportsOf(db, 'dinner')).toEqual(['recordPrintedReceipt']);
});

it('prints what never came out, unless somebody has settled it meanwhile', () => {
  const { db, core, enqueue } = doubtful();
  requeueNeedsCheck(core, ledgerEntry(db, 'dinner')!, 'non uscito');
  expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'queued', error: 'non uscito' });
  expect(enqueue).toHaveBeenCalledOnce();
  vi.spyOn(log, 'warn').mockReturnValueOnce();
  ledgerMarkCompleted(db, 'dinner');
  requeueNeedsCheck(core, ledgerEntry(db, 'dinner')!, 'non uscito');
  expect(enqueue).toHaveBeenCalledOnce();
});

it('leaves alone what somebody has had printed elsewhere while its first printer was being read', () => {
  const { db, core, enqueue } = doubtful();
  const judged = ledgerEntry(db, 'dinner')!;
  ledgerMarkQueued(db, 'dinner');
  ledgerMarkPrinting(db, 'dinner', 'rt-bar');
  ledgerMarkNeedsCheck(db, 'dinner', 'nessuna risposta');
  vi.spyOn(log, 'warn').mockReturnValueOnce();
  requeueNeedsCheck(core, judged, 'non uscito');
  expect(ledgerEntry(db, 'dinner')!.status).toBe('needs_check');
  expect(enqueue).not.toHaveBeenCalled();
});
