import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { noteFormerHub } from '../../store/settings/former-hubs';
import { queuedGestures } from '../../sync/gestures/gesture-fixtures';
import { discardFlagged, flag, park, retryFlagged } from '../../sync/outbox/queue/command-moves';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import { setHub, setPrinters } from '../fiscal/fiscal-fixtures';
import type { PrintJobKind } from '../ledger/ledger-entry';
import { ledgerMarkNeedsCheck, ledgerMarkPrinting } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { createHubLedger } from './hub-ledger';
import { recoverLedger } from './recover-ledger';
import { createStackCore, type StackCore } from './stack-core';

const NUMBERS = { fiscalNumber: '0034', zRepNumber: '0012', fiscalDate: '01032026', printerSerialNumber: 'RT1' };

let db: LocalDb;
let core: StackCore;
const kick = vi.fn<() => void>();
const enqueue = vi.fn<StackCore['enqueue']>(async () => {});
const warn = vi.spyOn(log, 'warn').mockReturnValue();
vi.spyOn(log, 'info').mockReturnValue();

beforeEach(() => {
  vi.clearAllMocks();
  db = newTillDb();
  const parts = {
    db,
    locationId: 'trattoria',
    terminalId: 'till',
    sleep: async () => {},
    isStopped: () => false,
    enqueue,
  };
  core = createStackCore(parts, { send: async () => ({ ok: true }), kick });
});

/** Takes a job to its printer. */
function print(id: string, kind: PrintJobKind = 'receipt') {
  createHubLedger(core).upsertQueued({
    id,
    kind,
    subjectId: id,
    amountCents: 1250,
    payload: '{}',
    jobAt: '2026-03-01',
  });
  ledgerMarkPrinting(db, id, 'rt');
}

it('reports a printed document once', () => {
  const ledger = createHubLedger(core);
  print('payment');
  ledger.markCompleted('payment', NUMBERS);
  ledger.markCompleted('payment', NUMBERS);
  expect(queuedGestures(db, 'payment')).toMatchObject([{ kind: 'sale', fiscalNumber: '0034' }]);
  expect(kick).toHaveBeenCalledOnce();
  expect(warn).toHaveBeenCalledExactlyOnceWith(expect.any(String), 'markCompleted', expect.any(String));
});

it.each<[string, refusal: unknown, awaitingUser: boolean, moves: ((db: LocalDb, id: string, why: string) => void)[]]>([
  ['is on its way', null, false, []],
  ['waits for somebody to sign in', null, true, [park]],
  ['was tried too often', expect.stringContaining('«Ritenta»'), false, [flag]],
  ['is tried once more', null, false, [flag, retryFlagged]],
  ['was given up', expect.stringContaining('scartata'), false, [flag, discardFlagged]],
])('tells of a printed document whose report %s', (_, refusal, awaitingUser, moves) => {
  const ledger = createHubLedger(core);
  print('payment');
  ledger.markCompleted('payment', NUMBERS);
  const report = queuedInLane(db, 'payment')[0]!.id;
  for (const move of moves) move(db, report, 'why');
  expect(ledger.notRecorded()).toMatchObject([{ id: 'payment', refusal, awaitingUser }]);
});

it.each<[string, Partial<typeof NUMBERS>, string | undefined]>([
  ['another document’s', { zRepNumber: '12', fiscalNumber: '34', printerSerialNumber: 'RT1' }, 'other'],
  ['free', { fiscalNumber: '0035' }, undefined],
  ['of another day', { zRepNumber: '0013' }, undefined],
  ['of another printer', { printerSerialNumber: 'RT2' }, undefined],
])('knows whether a number that somebody reads is %s', (_what, typed, other) => {
  const ledger = createHubLedger(core);
  for (const id of ['other', 'mine']) print(id);
  ledger.markCompleted('other', NUMBERS);
  expect(ledger.otherWithNumbers('mine', { ...NUMBERS, ...typed })?.id).toBe(other);
  expect(ledger.otherWithNumbers('other', { ...NUMBERS, ...typed })).toBeNull();
});

it('prints again what somebody says is not on paper, however old it is', () => {
  print('payment');
  ledgerMarkNeedsCheck(db, 'payment', 'no answer');
  createHubLedger(core).markQueued('payment');
  expect(ledgerEntry(db, 'payment')).toMatchObject({ status: 'queued', attempts: 0, admittedAt: expect.any(String) });
  expect(enqueue).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 'payment' }));
});

it.each([
  ['asks the cloud first at the hub', 'till', 'server_uncertain', []],
  // The cloud hands the hub no receipt that may be on paper.
  ['can be left to the hub', 'bar', 'not_fiscal_hub', [{ failure: 'refused', reason: 'not_fiscal_hub' }]],
])('prints no receipt by itself that another till may have been asked for, too: it %s', (_, hub, error, reports) => {
  setPrinters(db, [{ id: 'rt' }]);
  print('payment');
  print('sheet', 'order_ticket');
  for (const id of ['payment', 'sheet']) ledgerMarkNeedsCheck(db, id, 'no answer');
  noteFormerHub(db, 'trattoria', 'till');
  setHub(db, hub);
  for (const id of ['payment', 'sheet']) createHubLedger(core).markQueued(id);
  expect(ledgerEntry(db, 'payment')).toMatchObject({ status: 'failed', error });
  expect(queuedGestures(db, 'payment')).toMatchObject(reports);
  expect(enqueue.mock.calls.map(([{ id }]) => id)).toEqual(['sheet']);

  // No other till is asked for what comes out of this one's own printer.
  setPrinters(db, [{ id: 'rt', terminalId: 'till' }]);
  createHubLedger(core).markQueued('payment');
  expect(ledgerEntry(db, 'payment')).toMatchObject({ status: 'queued' });
});

it('takes up its jobs after a restart, and has somebody look at the receipt that was printing', () => {
  print('payment');
  print('sheet', 'order_ticket');
  recoverLedger(core);
  expect(ledgerEntry(db, 'payment')).toMatchObject({ status: 'needs_check', error: 'interrupted_at_shutdown' });
  expect(queuedGestures(db, 'payment')).toMatchObject([
    { kind: 'sale', failure: 'uncertain', reason: 'interrupted', printerId: 'rt' },
  ]);
  expect(kick).toHaveBeenCalledOnce();
  expect(enqueue.mock.calls.map(([{ id }]) => id)).toEqual(['sheet']);
});
