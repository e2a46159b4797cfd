/*
 * Tests which ledger entries the job queue hands to the fiscal printers, and when a caller's wait
 * ends. `startQueue` puts the real queue and stack core over a new till database and a fake fiscal
 * side, whose `printing` map gets an entry for each document handed over. A test records a receipt
 * in the ledger, offers it and looks at that map, the ledger or the queue's snapshot. A document
 * stays in print until the test calls its entry in the map.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import type { PrintLedgerStatus } from '../ledger/ledger-entry';
import { ledgerMarkCompleted, ledgerMarkFailed } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { recordJob } from '../ledger/record-job';
import { DiskError } from '../../store/db/disk-error';
import { CLOSED_BY_HAND } from '../stack/closure-gate';
import type { FiscalSide } from '../stack/fiscal-side';
import { toHubEntry } from '../stack/hub-entry';
import { createStackCore } from '../stack/stack-core';
import { createJobQueue } from './job-queue';
import { createSheetJobs } from './sheet-jobs';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  vi.spyOn(log, 'info').mockReturnValue();
});

/** A queue over fiscal printers that take each document and keep it until `finish`. */
function startQueue(closure = CLOSED_BY_HAND) {
  const printing = new Map<string, () => void>();
  const expedited: string[] = [];
  const fiscal: FiscalSide<{ id: string }> = {
    withDevice: (_device, work) => work(),
    // The id `old` plays a document that can't be admitted right away: it comes out only by way of
    // `checkOldFiscalJob`.
    admitFiscalJob: ({ id }) => (id === 'old' ? 'check_with_server' : { id }),
    checkOldFiscalJob: async ({ id }) => ({ id }),
    queue: {
      enqueue: ({ id }) => new Promise((resolve) => printing.set(id, resolve)),
      expedite: (id, at) => expedited.push(`${id} ${at}`) > 0,
      pause() {},
      resume() {},
      stop() {},
      // The fake reports itself as never paused and with nothing pending, so a snapshot that says
      // otherwise shows the queue's own account.
      status: () => ({ running: printing.size, pending: 0, paused: false }),
    },
    isUnreachable: () => false,
  };
  const parts = { db, locationId: 'l', terminalId: 't', isStopped: () => false, enqueue: async () => {}, closure };
  const core = createStackCore({ ...parts, sleep: async () => {} }, { send: async () => ({ ok: true }) });
  const queue = createJobQueue(core, { sheets: createSheetJobs(core, core.send), fiscal, draw: {} });
  // Without `waitForOutcome: false` awaiting an offer would hang, as no document ends by itself
  // here.
  const offer = (id: string) => queue.enqueue(toHubEntry(ledgerEntry(db, id)!), { waitForOutcome: false });
  return { queue, offer, printing, expedited };
}

function addReceipt(id: string, status: PrintLedgerStatus = 'queued'): string {
  recordJob(db, { id, kind: 'receipt', subjectId: id, amountCents: 1250, payload: '{}', jobAt: '' });
  // Written straight to the table, so that a test can begin from whatever status it needs.
  db.run('UPDATE print_ledger SET status = ? WHERE id = ?', [status, id]);
  return id;
}

/**
 * Gives promise callbacks time to run where a test has nothing to await.
 */
const rest = () => new Promise((resolve) => setTimeout(resolve, 5));

it('offers the fiscal printers only what may still be printed, and each document once', async () => {
  const { offer, printing, queue } = startQueue();
  const statuses = ['queued', 'failed', 'completed', 'needs_check', 'rerouted'] as const;
  for (const status of statuses) await offer(addReceipt(status, status));
  await offer(addReceipt('old'));
  expect([...printing.keys()]).toEqual(['queued', 'failed', 'old']);
  expect(ledgerEntry(db, 'failed')!.status).toBe('queued');
  expect(queue.snapshot()).toMatchObject({ running: 3, pending: 0 });

  // Clears only the fake's notes. The document's promise is still open, so the queue itself must
  // know that it is in print.
  printing.clear();
  await offer('queued');
  expect(printing.size).toBe(0);
});

it('prints nothing that has failed since it was offered', async () => {
  const { offer, printing } = startQueue();
  // Not awaited: the entry is read while still queued, and the failure is written before the offer
  // completes. An entry that had failed before its offer would be printed, as the test above
  // shows.
  const offered = offer(addReceipt('payment'));
  ledgerMarkFailed(db, 'payment', 'previous_day');
  await offered;
  expect([ledgerEntry(db, 'payment')!.status, printing.size]).toEqual(['failed', 0]);
});

it('prints a receipt for which the disk was busy for a moment', async () => {
  vi.spyOn(log, 'error').mockReturnValue();
  // The first call throws as a busy disk would and later ones allow, so the receipt comes out only
  // if the queue asks again.
  const mayAdmit = vi
    .fn<() => boolean>(() => true)
    .mockImplementationOnce(() => {
      throw new DiskError('database is locked');
    });
  const { offer, printing } = startQueue({ ...CLOSED_BY_HAND, mayAdmit });
  await offer(addReceipt('payment'));
  expect([...printing.keys()]).toEqual(['payment']);
});

it('keeps receipts back while it is paused', async () => {
  const { queue, offer, printing } = startQueue();
  queue.pause();
  await offer(addReceipt('payment'));
  expect(printing.size).toBe(0);
  expect(queue.snapshot()).toMatchObject({ paused: true, pending: 1, fiscal: { waiting: 1 } });
  queue.resume();
  await rest();
  expect([...printing.keys()]).toEqual(['payment']);
});

it('ends waiting for a receipt when that has ended', async () => {
  const { queue, printing } = startQueue();
  const done = vi.fn<() => void>();
  // Waits for the outcome, unlike `offer`, so the promise must stay open until the fake printer
  // lets the document go.
  void queue.enqueue(toHubEntry(ledgerEntry(db, addReceipt('payment'))!)).then(done);
  await rest();
  expect(done).not.toHaveBeenCalled();
  printing.get('payment')!();
  await rest();
  expect(done).toHaveBeenCalled();
});

it('moves ahead only a receipt that still waits', () => {
  const { queue, expedited } = startQueue();
  addReceipt('payment');
  expect(queue.expedite('payment', '19:30')).toBe(true);
  expect(queue.expedite('payment', '19:40')).toBe(true);
  ledgerMarkCompleted(db, 'payment');
  expect(queue.expedite('payment', '19:50')).toBe(false);
  // The second call asked for 19:40, yet the fiscal side gets 19:30 again: the first time stands.
  // The call after completion doesn't reach it.
  expect(expedited).toEqual(['payment 19:30', 'payment 19:30']);
});
