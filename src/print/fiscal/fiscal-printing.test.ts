import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  startFiscalPrinter,
  type FiscalFault,
  type FiscalPrinter,
} from '../../../dev/devices/fiscal-printer/fiscal-printer';
import { log } from '../../platform/log';
import { EpsonAdapter } from '../../printers/fiscal/epson/epson-adapter';
import { RtUnreachableError } from '../../printers/fiscal/rt-unreachable-error';
import { openTillDb, TILL_DATABASE } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { ledgerEntry } from '../ledger/ledger-reads';
import { createPrintStack, type PrintStack } from '../stack/print-stack';
import type { PrintStackDeps } from '../stack/print-stack-deps';
import { readUnsettledJobs } from '../unsettled/unsettled-jobs';
import {
  AT,
  newFiscalTill,
  receiptOf,
  reportsOf,
  setHub,
  setPrinters,
  TILL,
  voidOf,
  receiptPaidHere,
} from './fiscal-fixtures';

let printer: FiscalPrinter;
let db: LocalDb;
let stack: PrintStack;
const stacks: PrintStack[] = [];
const onPaper = vi.fn<() => void>();

const openStack = (on: LocalDb, deps: Partial<PrintStackDeps> = {}) => {
  const opened = createPrintStack(on, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    now: () => new Date(AT),
    ...deps,
  });
  stacks.push(opened);
  return opened;
};

beforeEach(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  onPaper.mockReset();
  printer = await startFiscalPrinter({ show: onPaper });
  db = newFiscalTill([{ id: 'rt', port: printer.port }]);
  stack = openStack(db);
});
afterEach(async () => {
  for (const opened of stacks.splice(0)) opened.stop();
  vi.restoreAllMocks();
  await printer.stop();
});

const statusOf = (id: string) => ledgerEntry(db, id)!.status;
const settled = (id: string, status: string) =>
  vi.waitFor(() => expect(statusOf(id)).toBe(status), { timeout: 10_000 });
const printedTotals = () => printer.memory.documents.map(({ kind, receipt }) => `${kind} ${receipt.totalCents}`);
/** The till asks its silent printers again every ten seconds. */
const tenSecondsLater = () => void Promise.all(stacks.map((opened) => opened.probeNotReady()));
const printsInTime = (id: string) =>
  vi.waitFor(() => {
    tenSecondsLater();
    expect(statusOf(id)).toBe('completed');
  });

it('prints a receipt and its void, and reports the numbers of both', async () => {
  expect(stack.emitReceipt(receiptPaidHere(db, 'dinner'))).toEqual({ status: 'queued', printerId: 'rt' });
  expect(stack.emitReceipt(receiptPaidHere(db, 'dinner'))).toEqual({ status: 'already_known' });
  await settled('dinner', 'completed');
  const cancelled = voidOf('dinner');
  stack.ledger.upsertQueued(cancelled);
  await stack.queue.enqueue(cancelled);
  expect(printedTotals()).toEqual(['receipt 1700', 'void 1700']);
  expect(ledgerEntry(db, 'dinner_void')).toMatchObject({ status: 'completed', amountCents: 1700, fiscalNumber: '2' });
  const each = ['recordReceiptSentToPrinter', 'recordPrintedReceipt'];
  expect(reportsOf(db, 'dinner')).toEqual([...each, ...each]);
});

const SENT = 'recordReceiptSentToPrinter';

describe('a document that went wrong', () => {
  interface Case {
    goesWrong: FiscalFault | (() => void);
    ends: string;
    error: string | RegExp;
    report: string;
    onPaper: number;
    lotteryCode?: string;
  }
  const noPaper = () => void (printer.state.paper = 'out');
  const saysNothing = () => {
    setPrinters(db, [{ id: 'rt', port: printer.port, timeoutMs: 1000 }]);
    printer.next({ kind: 'silent' });
  };

  it.each<[string, Case]>([
    [
      'printed, but the answer was cut',
      {
        goesWrong: { kind: 'cut' },
        ends: 'needs_check',
        error: 'risposta della RT incompleta',
        report: 'uncertain: no_answer_after_send',
        onPaper: 1,
      },
    ],
    [
      'printed, but half of the answer is missing',
      {
        goesWrong: { kind: 'half' },
        ends: 'needs_check',
        error: 'risposta della RT incompleta',
        report: 'uncertain: no_answer_after_send',
        onPaper: 1,
      },
    ],
    [
      'sent to a printer that says nothing',
      {
        goesWrong: saysNothing,
        ends: 'needs_check',
        error: 'nessuna risposta entro 1000 ms',
        report: 'uncertain: no_answer_after_send',
        onPaper: 0,
      },
    ],
    [
      'refused for want of paper',
      {
        goesWrong: noPaper,
        ends: 'needs_check',
        error: /la RT ha rifiutato il documento mentre non era pronta/,
        report: 'uncertain: printer_refused',
        onPaper: 0,
      },
    ],
    [
      'refused by a printer that is well',
      {
        goesWrong: { kind: 'refused', status: 13 },
        ends: 'failed',
        error: /status: 13/,
        report: 'refused: printer_refused',
        onPaper: 0,
      },
    ],
    [
      'refused with its lottery code',
      {
        goesWrong: { kind: 'refused', status: 13 },
        ends: 'failed',
        error: 'lottery_refused',
        report: 'refused: printer_refused',
        onPaper: 0,
        lotteryCode: 'ABCD1234',
      },
    ],
  ])('%s: ends settled and never prints by itself again', async (_name, { goesWrong, lotteryCode, ...expected }) => {
    if (typeof goesWrong === 'function') goesWrong();
    else printer.next(goesWrong);
    stack.emitReceipt(receiptPaidHere(db, 'dinner', { lotteryCode }));
    await settled('dinner', expected.ends);
    expect(ledgerEntry(db, 'dinner')!.error).toMatch(expected.error);
    expect(reportsOf(db, 'dinner')).toEqual([SENT, expected.report]);

    // The next guest's receipt comes out as soon as the printer is well again.
    printer.state.paper = 'ok';
    stack.emitReceipt(receiptPaidHere(db, 'next'));
    await printsInTime('next');
    expect(printer.memory.documents).toHaveLength(expected.onPaper + 1);
    expect(statusOf('dinner')).toBe(expected.ends);
  });
});

it('keeps what it can’t print for a printer that is off, and prints it once when that is back', async () => {
  const { port } = printer;
  await printer.stop();
  stack.emitReceipt(receiptPaidHere(db, 'dinner'));
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner')!.error).toMatch(/Stampante non raggiungibile/));
  expect(stack.queue.snapshot().fiscal).toEqual({ waiting: 1, unreachable: true });
  expect([statusOf('dinner'), reportsOf(db, 'dinner')]).toEqual(['queued', []]);

  printer = await startFiscalPrinter({ port });
  tenSecondsLater();
  await settled('dinner', 'completed');
  expect(printedTotals()).toEqual(['receipt 1700']);
});

it('tells of the receipts that wait for paper, and prints them when it is there', async () => {
  const told = () =>
    readUnsettledJobs(db, {
      locationId: TILL.locationId,
      fiscalTrouble: stack.fiscalTrouble(),
      isFiscalHub: true,
      heldUp: stack.queue.heldUp(),
    }).map(({ id, problem }) => [id, problem]);
  printer.state.paper = 'out';
  stack.emitReceipt(receiptPaidHere(db, 'dinner'));
  await settled('dinner', 'needs_check');
  stack.emitReceipt(receiptPaidHere(db, 'next'));
  expect(told()).toContainEqual(['next', expect.stringMatching(/^«rt»: carta finita\. /)]);

  printer.state.paper = 'ok';
  await printsInTime('next');
  expect(told()).toEqual([['dinner', expect.stringMatching(/guarda la stampante/)]]);
});

it('lets go of what waits for its printer as soon as another till has become the hub', async () => {
  printer.state.paper = 'out';
  stack.emitReceipt(receiptPaidHere(db, 'dinner'));
  await settled('dinner', 'needs_check');
  stack.emitReceipt(receiptPaidHere(db, 'next'));
  await vi.waitFor(() => expect(stack.queue.snapshot()).toMatchObject({ running: 0, fiscal: { waiting: 1 } }));
  // Whatever the refusal has set off is over.
  await new Promise((resolve) => setTimeout(resolve, 50));
  setHub(db, 'bar');
  await settled('next', 'failed');
  expect([ledgerEntry(db, 'next')!.error, ...reportsOf(db, 'next')]).toEqual([
    'not_fiscal_hub',
    'refused: not_fiscal_hub',
  ]);
});

it('leaves to a person what was at the printer when the till went dark', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'till-'));
  // What a process leaves behind that is killed between the paper and the answer.
  onPaper.mockImplementationOnce(() => db.exec(`VACUUM INTO '${join(folder, TILL_DATABASE)}'`));
  stack.emitReceipt(receiptPaidHere(db, 'dinner'));
  await settled('dinner', 'completed');
  stack.stop();

  db = openTillDb(TILL_DATABASE, folder);
  const restarted = openStack(db);
  expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'needs_check', error: 'interrupted_at_shutdown' });
  expect(reportsOf(db, 'dinner')).toEqual([SENT, 'uncertain: interrupted']);
  restarted.emitReceipt(receiptPaidHere(db, 'next'));
  await settled('next', 'completed');
  expect(printer.memory.documents).toHaveLength(2);
  db.close();
  rmSync(folder, { recursive: true });
});

it.each([
  [3, 'completed', ['receipt 1700']],
  [4, 'failed', []],
])('sends again what never left, three times at most: %i lost tries', async (lost, ends, paper) => {
  let tries = 0;
  class LosingAdapter extends EpsonAdapter {
    override async printReceipt(...document: Parameters<EpsonAdapter['printReceipt']>) {
      if (++tries <= lost) throw new RtUnreachableError('connessione rifiutata', true);
      return super.printReceipt(...document);
    }
  }
  stack.stop();
  const losing = openStack(db, { createAdapter: () => new LosingAdapter() });
  losing.emitReceipt(receiptPaidHere(db, 'dinner'));
  for (let lostTry = 1; lostTry <= 3; lostTry++) {
    await vi.waitFor(() => expect([tries, statusOf('dinner')]).toEqual([lostTry, 'queued']));
    tenSecondsLater();
  }
  await settled('dinner', ends);
  expect(printedTotals()).toEqual(paper);
});

it('gives a printer that can’t say how it is another try after a refusal', async () => {
  class SpeechlessAdapter extends EpsonAdapter {
    override queryHealth = undefined as never;
  }
  stack.stop();
  const speechless = openStack(db, { createAdapter: () => new SpeechlessAdapter() });
  printer.next({ kind: 'refused', status: 3 });
  speechless.emitReceipt(receiptPaidHere(db, 'dinner'));
  await settled('dinner', 'failed');
  speechless.emitReceipt(receiptPaidHere(db, 'coffee'));
  await printsInTime('coffee');
});

it.each<[report: string, fault: FiscalFault | null, left: string, paper: number]>([
  [SENT, null, 'queued', 0],
  ['recordPrintedReceipt', null, 'printing', 1],
  ['recordReceiptPrintFailure', { kind: 'cut' }, 'printing', 1],
])('marks nothing in the ledger that it can’t report: %s', async (report, fault, left, paper) => {
  if (fault) printer.next(fault);
  db.exec(`CREATE TRIGGER full BEFORE INSERT ON outbox_command WHEN new.kind = '${report}'
    BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  stack.ledger.upsertQueued(receiptOf('dinner'));
  await stack.queue.enqueue(receiptOf('dinner'));
  expect([statusOf('dinner'), printer.memory.documents.length]).toEqual([left, paper]);
});
