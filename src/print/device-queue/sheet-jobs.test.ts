/*
 * Prints jobs through fake printers against a till database in memory, and checks how a job ends
 * in the ledger and which sheets reached paper. A restart is played by building a new core and new
 * sheet jobs on the same database, so that only what was written there carries over. The fake send
 * gets the printer as the catalogue has it, which is why printers are installed before each test.
 * The clock is a variable that the core reads at each call, so a test can move time while a sheet
 * waits.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { PrinterSendFailure } from '../../printers/transports/printer-send-result';
import type { CatalogPrinter } from '../../store/catalogue/records';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { ledgerMarkAdmitted } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { ledgerRecoverOnBoot } from '../ledger/ledger-recovery';
import { recordJob } from '../ledger/record-job';
import type { HubEntry } from '../stack/hub-entry';
import { createStackCore } from '../stack/stack-core';
import { createSheetJobs, type DrawSheets } from './sheet-jobs';

const ASKED = new Date('2026-03-01T19:30:00.000Z');
/**
 * Two hours and one minute after ASKED, which is late enough for a sheet to count as too old.
 */
const TOO_LATE = new Date('2026-03-01T21:31:00.000Z');

const JOB: HubEntry = {
  id: 'job',
  kind: 'order_ticket',
  subjectId: 'job',
  amountCents: null,
  payload: '{}',
  jobAt: ASKED.toISOString(),
  error: null,
};

let db: LocalDb;
let paper: string[];
let now: Date;
/** What the location has, each by its name and address. */
const installPrinters = (addresses: Record<string, string>) => {
  const printers = Object.entries(addresses).map(([id, address]) => ({
    id,
    payload: { id, address } as CatalogPrinter,
  }));
  replaceCatalog(db, 'printer', 'l', printers, '');
};
beforeEach(() => {
  db = openTillDb(':memory:');
  installPrinters({ kitchen: 'old', bar: 'old', cellar: 'old' });
  recordJob(db, JOB);
  paper = [];
  now = ASKED;
  vi.spyOn(log, 'error').mockReturnValue();
});

/** One sheet for each name, "bar" among them for the printer of that name. */
const draw =
  (sheets: string[], unaddressable = 0): DrawSheets =>
  (queue, { id: ledgerId }) => {
    for (const id of sheets) {
      queue.enqueue({
        ledgerId,
        printer: { id, name: id } as CatalogPrinter,
        draw: () => new Uint8Array(),
        label: 'Comanda',
      });
    }
    return { status: 'queued', unaddressable };
  };

const newCore = (sleep: () => Promise<void>) =>
  createStackCore(
    { db, locationId: 'l', terminalId: 't', isStopped: () => false, enqueue: async () => {}, sleep },
    { send: async () => ({ ok: true }), now: () => now },
  );

/** Printers that take everything, but for those that answer otherwise; "silent" never answers. */
function startPrinters(answers: Record<string, PrinterSendFailure | 'silent'> = {}) {
  const core = newCore(async () => {});
  const jobs = createSheetJobs(core, async ({ id }) => {
    const answer = answers[id];
    // Never settles, so the lane hangs and the job stays in hand, as when the till goes dark in
    // the middle of a send.
    if (answer === 'silent') return new Promise(() => {});
    if (answer !== undefined) return { ok: false, reason: answer };
    paper.push(id);
    return { ok: true };
  });
  return async (drawn: DrawSheets) => {
    jobs.print(JOB, drawn);
    await new Promise((resolve) => setTimeout(resolve));
    const { status, error, attempts } = ledgerEntry(db, 'job')!;
    return { status, error, attempts, inLane: core.holders.isOnItsWay('job') };
  };
}

const HALF_OUT = 'uscito a metà: 1 fogli su carta, gli altri no';
const UNCONFIRMED = 'la stampante non ha confermato il foglio: controlla se è uscito';

// An unconfirmed kitchen sheet is sent twice before it is given up, and that doubt outranks "half
// out" even though the bar's sheet is on paper. With nothing printed a failure is plain "failed";
// with one sheet out it becomes "needs_check".
it.each<{ drawn: DrawSheets; answers?: Record<string, PrinterSendFailure>; end: object; out: string[] }>([
  { drawn: draw(['kitchen', 'bar']), end: { status: 'completed', error: null }, out: ['kitchen', 'bar'] },
  { drawn: draw([]), end: { status: 'completed' }, out: [] },
  { drawn: draw([], 2), end: { status: 'failed', error: 'no_printer' }, out: [] },
  { drawn: draw(['bar'], 1), end: { status: 'needs_check', error: HALF_OUT }, out: ['bar'] },
  {
    drawn: draw(['kitchen', 'bar']),
    answers: { kitchen: 'permission_denied' },
    end: { status: 'needs_check', error: HALF_OUT },
    out: ['bar'],
  },
  {
    drawn: draw(['kitchen']),
    answers: { kitchen: 'unsupported_connection' },
    end: { status: 'failed', error: 'unsupported_connection' },
    out: [],
  },
  {
    drawn: draw(['kitchen', 'bar']),
    answers: { kitchen: 'sent_unconfirmed' },
    end: { status: 'needs_check', error: UNCONFIRMED },
    out: ['bar'],
  },
  { drawn: () => ({ status: 'refused', reason: 'too_old' }), end: { status: 'failed', error: 'too_old' }, out: [] },
  {
    // Breaks after a sheet was handed over: sheets are only collected while drawing, so none of
    // them goes out.
    drawn(queue, entry) {
      draw(['kitchen'])(queue, entry);
      throw new Error('broken payload');
    },
    end: { status: 'failed', error: 'broken payload' },
    out: [],
  },
])('a job ends $end.status with $out on paper', async ({ drawn, answers, end, out }) => {
  expect(await startPrinters(answers)(drawn)).toMatchObject({ ...end, inLane: false });
  expect(paper).toEqual(out);
});

it('prints only what is missing when somebody asks for a job again', async () => {
  const drawn = draw(['kitchen', 'bar']);
  expect(await startPrinters({ kitchen: 'sent_unconfirmed' })(drawn)).toMatchObject({ status: 'needs_check' });
  // Only the kitchen is still to come. Its failure ends in "needs_check", not "failed", because
  // the bar's sheet noted by the first run counts as printed.
  expect(await startPrinters({ kitchen: 'permission_denied' })(drawn)).toMatchObject({ status: 'needs_check' });
  expect(await startPrinters()(drawn)).toMatchObject({ status: 'completed' });
  expect(paper).toEqual(['bar', 'kitchen']);
  expect(db.all(`SELECT key FROM local_setting WHERE key LIKE 'printedSheets%'`)).toEqual([]);
});

it('prints only what is missing when the till went dark between two sheets', async () => {
  // The two kitchen sheets are noted as "kitchen Comanda 1" and "kitchen Comanda 2"; without the
  // number, the first note would also cover the second.
  const drawn = draw(['kitchen', 'kitchen', 'bar', 'cellar']);
  expect(await startPrinters({ bar: 'silent', cellar: 'silent' })(drawn)).toMatchObject({
    status: 'printing',
    inLane: true,
  });
  expect(paper).toEqual(['kitchen', 'kitchen']);
  ledgerRecoverOnBoot(db);
  // The bar prints now and the cellar hangs, so the job is cut short a second time, with three
  // sheets noted.
  expect(await startPrinters({ cellar: 'silent' })(drawn)).toMatchObject({ status: 'printing' });
  ledgerRecoverOnBoot(db);
  expect(await startPrinters()(drawn)).toMatchObject({ status: 'completed', inLane: false });
  expect(paper).toEqual(['kitchen', 'kitchen', 'bar', 'cellar']);
  expect(db.all(`SELECT key FROM local_setting WHERE key LIKE 'printedSheets%'`)).toEqual([]);
});

// The age is checked and the printer looked up at each send, not when the sheet is queued, so what
// changes during the wait decides the end.
it.each([
  ['finds it at its new address', { kitchen: 'new' }, ASKED, { status: 'completed' }],
  ['gives up when it was taken away', {}, ASKED, { status: 'failed', error: 'no_printer' }],
  ['brings no old dishes when it is back', { kitchen: 'new' }, TOO_LATE, { status: 'failed', error: 'too_old' }],
])('names all that waits for a printer, and %s', async (_what, printers, isBackAt, end) => {
  let retry = () => {};
  const send = vi.fn(async ({ address }: CatalogPrinter) =>
    address === 'new' ? ({ ok: true } as const) : ({ ok: false, reason: 'unreachable' } as const),
  );
  const core = newCore(() => new Promise((resolve) => (retry = resolve)));
  const jobs = createSheetJobs(core, send);
  recordJob(db, { ...JOB, id: 'next', subjectId: 'next' });
  for (const id of ['job', 'next']) jobs.print({ ...JOB, id }, draw(['kitchen']));
  // Only the first sheet was tried, but the second waits behind it in the same lane and is named
  // too.
  await vi.waitFor(() => expect([...jobs.heldUp().keys()]).toEqual(['job', 'next']));

  installPrinters(printers);
  now = isBackAt;
  retry();
  await vi.waitFor(() => expect(ledgerEntry(db, 'job')).toMatchObject(end));
  // When the first sheet prints, "next" still rests in the lane, yet isn't named, for a good
  // answer clears the lane's reason. When the first is given up, "next" follows without a wait and
  // fails the same way.
  expect([...jobs.heldUp()]).toEqual([]);
});

it('prints an old sheet that somebody has asked for again', async () => {
  now = TOO_LATE;
  // Age counts from the time a job was admitted, if there is one, and no longer from the time it
  // was first asked for.
  ledgerMarkAdmitted(db, 'job');
  expect(await startPrinters()(draw(['kitchen']))).toMatchObject({ status: 'completed' });
});
