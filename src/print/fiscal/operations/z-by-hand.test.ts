/*
 * Asks for Z reports by hand, over a simulated printer whose count of closures starts at 11, and
 * compares that count with the Z numbers waiting in the outbox for the cloud. The tests let
 * answers get lost, the stack stop or the disk fail between sending a Z and telling of it. A
 * second stack over the same database plays the restarted till, which knows of a Z in doubt by
 * what was stored before sending. The last test asks instead what keeps a day from being closed.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { DiskError } from '../../../store/db/disk-error';
import { atEachStatement, FailingDisk } from '../../../store/db/failing-disk-fixture';
import { openTillDb } from '../../../store/db/open-till';
import type { LocalDb } from '../../../store/local-db';
import { createPaperRt } from '../../closure/closure-fixtures';
import { createPrintStack } from '../../stack/print-stack';
import { AT, newFiscalTill, receiptPaidHere, setPrinters, TILL } from '../fiscal-fixtures';

let db: LocalDb;
let rt: ReturnType<typeof createPaperRt>;

/**
 * Looks up `rt` and its adapter at each call, so a test may replace either after the stack is
 * made.
 */
const startTill = (sleep = async () => {}) =>
  createPrintStack(db, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    createAdapter: () => rt.adapter(),
    now: () => new Date(AT),
    sleep,
  });

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  db = newFiscalTill([{ id: 'rt' }]);
  rt = createPaperRt();
});

const told = () =>
  db
    .all<{ variables: string }>(`SELECT variables FROM outbox_command WHERE kind = 'recordFiscalDayClose'`)
    .map(({ variables }) => (JSON.parse(variables) as { zNumber: string }).zNumber);

it('makes one Z for two people who ask for it at once', async () => {
  const { fiscal } = startTill();
  await Promise.all([fiscal.zReport('rt'), fiscal.zReport('rt')]);
  expect([rt.closures, told()]).toEqual([12, ['12']]);
  // The first request is over by now, so this one means a Z of its own: 13.
  await fiscal.zReport('rt');
  expect([rt.closures, told()]).toEqual([13, ['12', '13']]);
});

it.each<[what: string, loses: typeof rt.loses, othersClose: number, told: string[]]>([
  ['tells the cloud of a Z during which the till went dark, once', 'answer', 0, ['12']],
  ['tells it of that one when others have closed a day since', 'answer', 1, ['12']],
  ['tells it of none that the printer never made', 'unprinted', 0, []],
])('%s', async (_what, loses, othersClose, expected) => {
  rt.loses = loses;
  // Nobody wakes up any more.
  void startTill(() => new Promise(() => {})).fiscal.zReport('rt');
  // The simulated printer clears this once the loss has happened; to restart earlier would test a
  // Z that was not yet sent.
  await vi.waitUntil(() => rt.loses === null);
  // With one later closure the printer stands at 13, but 11 was noted before sending, so 11 + 1 =
  // 12 is told.
  rt.closures += othersClose;
  const stack = startTill();
  await stack.probeAll();
  // The first look settles the Z in doubt; a second must not tell of it again.
  await stack.probeAll();
  expect(told()).toEqual(expected);
});

it('tells the cloud of a Z during which somebody left the till', async () => {
  const { fiscal, stop } = startTill();
  const { adapter } = rt;
  rt.adapter = () => {
    const { printZReport, ...printer } = adapter();
    // The stack is stopped before whoever waits for the Z gets its answer, so the recording
    // happens in a stopped stack.
    return { ...printer, printZReport: () => printZReport().finally(stop) };
  };
  await fiscal.zReport('rt');
  expect([rt.closures, told()]).toEqual([12, ['12']]);
});

it('sends no Z that it could not tell of', async () => {
  const disk = new FailingDisk();
  db = openTillDb(':memory:', undefined, disk.open);
  setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }]);
  const { fiscal } = startTill();
  // The Z is noted as a setting before it is sent. If that fails, nothing may reach the printer,
  // and the count stays at 11.
  disk.refuses = (sql) => sql.includes('INSERT INTO local_setting');
  await expect(fiscal.zReport('rt')).rejects.toThrow(DiskError);
  expect(rt.closures).toBe(11);
});

it('tells the cloud of every Z once, whichever statement fails', async () => {
  vi.useFakeTimers({ now: new Date(AT) });
  await atEachStatement(2, async (disk) => {
    db = openTillDb(':memory:', undefined, disk.open);
    setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }]);
    rt = createPaperRt();
    return async () => {
      const stack = startTill();
      const close = () => stack.fiscal.zReport('rt');
      // Whoever hears that it failed tries again.
      void close().catch(close);
      await vi.advanceTimersByTimeAsync(10_000);
      void stack.probeAll();
      await vi.advanceTimersByTimeAsync(10_000);
      stack.stop();
      disk.clear();
      // A repeated Z would show as 13, a repeated message as a second '12', a lost one as an empty
      // list.
      expect([rt.closures, told()]).toEqual([12, ['12']]);
    };
  });
  vi.useRealTimers();
});

it('closes no day before what a pause held back is out, but doesn’t wait for a printer that is off', async () => {
  const stack = startTill();
  const obstacle = () => stack.dayCloseObstacle('rt');
  stack.queue.pause();
  expect(obstacle()).toBeNull();
  stack.emitReceipt(receiptPaidHere(db, 'dinner'));
  expect(obstacle()).toMatch(/^la stampa è in pausa e 1 scontrino aspetta/);

  let print = () => {};
  const { adapter } = rt;
  const paper = new Promise<void>((done) => (print = done));
  // Holds the receipt back until `print` is called, so that the state between resuming and
  // printing can be seen.
  rt.adapter = () => ({ ...adapter(), printReceipt: (receipt) => paper.then(() => adapter().printReceipt(receipt)) });
  stack.queue.resume();
  expect(obstacle()).toMatch(/^1 scontrino aspetta ancora dopo la pausa/);
  print();
  await vi.waitFor(() => expect(obstacle()).toBeNull());

  stack.queue.pause();
  stack.emitReceipt(receiptPaidHere(db, 'supper'));
  rt.isOff = true;
  await stack.probeAll();
  // The receipt for supper is still held back, yet a printer known to be off no longer blocks the
  // close.
  expect(obstacle()).toBeNull();
});
