/*
 * Runs a print stack with the Epson driver against a simulated fiscal printer on a local port, and
 * follows both through closes, digital copies, changed settings, restarts and silence. Before each
 * test the printer starts first, because the catalogue entry needs its port, then come the
 * database and the stack. Printer, driver and stack read one clock, `now`, which moves by hand or
 * while the driver waits. Results are read from the outbox, the ledger and the printer's own
 * memory. Tests that play a restart stop the stack and open another, mostly over the same
 * database.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startFiscalPrinter, type FiscalPrinter } from '../../../dev/devices/fiscal-printer/fiscal-printer';
import { log } from '../../platform/log';
import { EpsonAdapter } from '../../printers/fiscal/epson/epson-adapter';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { createPaperRt } from '../closure/closure-fixtures';
import { ledgerEntry } from '../ledger/ledger-reads';
import { PRINT_LEDGER_MARKS } from '../ledger/upload-answers';
import { createPrintStack, type PrintStack } from '../stack/print-stack';
import type { HealthPatch, PrintStackDeps } from '../stack/print-stack-deps';
import { recentDigitalCopyFailures } from './digital-copies/digital-copies';
import { AT, newFiscalTill, receiptOf, receiptPaidHere, setPrinters, TILL, voidOf } from './fiscal-fixtures';

let printer: FiscalPrinter;
let db: LocalDb;
let stack: PrintStack;
let now: number;
const heard: HealthPatch[] = [];
const onPaper = vi.fn<() => void>();

/**
 * Changes what the clock shows but fires no timer, so a print or a probe has to follow for the new
 * time to count.
 */
const minutesLater = (minutes: number) => void (now += minutes * 60_000);
/** Drivers wait for a restart by this clock. */
const hastyTime = {
  now: () => new Date(now),
  elapsed: () => now,
  sleep: async (ms: number) => {
    // The whole wait passes at once on the clock, while the short real pause lets the simulated
    // printer get on with its work.
    now += ms;
    await new Promise((resolve) => setTimeout(resolve, 5));
  },
};

/**
 * Stop the old stack before assigning a new one: `afterEach` stops just the one that `stack` holds
 * then. What is passed in `deps` wins over the defaults.
 */
function openStack(deps: Partial<PrintStackDeps> = {}): PrintStack {
  return createPrintStack(db, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    now: () => new Date(now),
    // Unlike the driver's sleep, this one leaves `now` alone, so waits of the stack don't age
    // anything.
    sleep: () => new Promise((resolve) => setTimeout(resolve, 1)),
    createAdapter: () => new EpsonAdapter(hastyTime),
    reportHealth: async (_printer, patch) => void heard.push(patch),
    ...deps,
  });
}

beforeEach(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  now = Date.parse(AT);
  // The array is shared by the tests and by the stacks' callbacks, so it is emptied in place.
  heard.length = 0;
  onPaper.mockReset();
  printer = await startFiscalPrinter({ now: () => now, show: onPaper });
  printer.state.restartMs = 1;
  db = newFiscalTill([]);
  setUp({});
  stack = openStack();
});
afterEach(async () => {
  stack.stop();
  vi.restoreAllMocks();
  await printer.stop();
});

/**
 * Each call starts from these defaults and not from the last call's changes, so a test has to
 * repeat whatever is to stay.
 */
const setUp = (changes: Partial<CatalogFiscalPrinter>) =>
  setPrinters(db, [{ id: 'rt', name: 'Banco', port: printer.port, ...changes }]);

async function prints(id: string, status = 'completed'): Promise<void> {
  // The job takes its time from the moved clock; the ages of receipts in the tests below depend on
  // it.
  stack.emitReceipt({ ...receiptPaidHere(db, id), jobAt: new Date(now).toISOString() });
  // While the ledger has no such entry the access throws, and `waitFor` simply tries again.
  await vi.waitFor(() => expect(ledgerEntry(db, id)!.status).toBe(status));
}

/** What the cloud will hear that is no report on a payment. */
const commands = (...names: string[]) =>
  db
    .all<{ kind: string; variables: string }>('SELECT kind, variables FROM outbox_command ORDER BY rowid')
    .filter(({ kind }) => names.includes(kind))
    .map(({ kind, variables }) => [kind, JSON.parse(variables)] as [string, Record<string, unknown>]);
const copies = () => commands('attachReceiptDigitalCopy', 'recordReceiptDigitalCopyFailure');

it('closes the day, and tells the cloud its number and what the printer wrote down', async () => {
  printer.settings.savesZReport = true;
  await prints('dinner');
  await stack.fiscal.zReport('rt');
  const closes = () => commands('recordFiscalDayClose', 'recordFiscalZReport');
  await vi.waitFor(() => expect(closes()).toHaveLength(2));
  // The written report says '0001' and the close '1'. Both are compared as the number 1, so
  // reading the report adds no second close.
  expect(closes()).toMatchObject([
    ['recordFiscalDayClose', { printerId: 'rt', terminalId: 'till', zNumber: '1' }],
    ['recordFiscalZReport', { zNumber: '0001', grossCents: 1700 }],
  ]);
  expect(stack.fiscal.zReportSaving('rt')).toBe(true);

  printer.next({ kind: 'refused', status: 13 });
  await expect(stack.fiscal.zReport('rt')).rejects.toThrow('status: 13');
  expect(closes()).toHaveLength(2);
  // A refusal is an answer too: the printer still counts as reachable and well.
  expect(stack.printerReadings()).toMatchObject([{ printerId: 'rt', reachable: true, health: 'ok' }]);
});

it.each([false, true])(
  'closes the day once for somebody who heard nothing and asks again (looked at: %s)',
  async (isSeen) => {
    const rt = createPaperRt();
    let isLineCut = true;
    stack.stop();
    // A wait of the stack cuts the line, so after the lost answer it can't find out what became of
    // the Z until the line is back.
    stack = openStack({ createAdapter: rt.adapter, sleep: async () => void (rt.isOff = isLineCut) });
    await prints('dinner');
    const close = () => stack.fiscal.zReport('rt');
    const closes = () => [rt.closures, commands('recordFiscalDayClose').length];
    rt.loses = 'answer';
    await expect(close()).rejects.toThrow('nessuna risposta');
    rt.isOff = isLineCut = false;
    // If the printer is looked at first, the probe finds the Z and keeps it for whoever asks
    // again; otherwise the second request has to find out itself.
    if (isSeen) await stack.probeAll();
    await close();
    // The printer went from 11 to 12 once, though two requests were made.
    expect(closes()).toEqual([12, 1]);

    // A receipt after the Z begins the next day, so the request that follows is a new one and
    // makes 13.
    await prints('coffee');
    await close();
    expect(closes()).toEqual([13, 2]);
  },
);

it('brings the cloud the last Z report of each printer once', async () => {
  printer.settings.savesZReport = true;
  // The day is closed at the printer, without the till having asked for it.
  printer.memory.close();
  for (let round = 0; round < 2; round++) await stack.readLastZAtStart();
  expect(commands('recordFiscalZReport')).toHaveLength(1);
});

it('lets the cloud hear once of a Z, from the device that made it and from the one that took its place', async () => {
  printer.settings.savesZReport = true;
  const closes = () => commands('recordFiscalDayClose').map(([, variables]) => variables);
  await prints('dinner');
  await stack.fiscal.zReport('rt');
  const [{ id }] = closes() as [Record<string, unknown>];
  stack.stop();
  minutesLater(60);
  // The new device knows nothing of earlier closures or of the printer's serial number, so it
  // takes the report at its word.
  db = newFiscalTill([]);
  setUp({});
  stack = openStack();
  await stack.readLastZAtStart();
  // Two databases that share nothing arrive at the same id, by which the two messages can be known
  // as one. The time is that of the closure, not of the reading an hour later.
  expect(closes()).toMatchObject([{ id, closedAt: AT }]);
});

it('collects the digital copy of each document, also of those that the printer had yet to send', async () => {
  printer.settings.ereceiptMode = '01';
  setUp({ ereceiptEnabled: true });
  await prints('dinner');
  await vi.waitFor(() => expect(copies()).toHaveLength(1));
  expect(printer.documentAt(String(copies()[0]![1].url))).toMatchObject({ number: 1 });

  // The internet is gone.
  onPaper.mockImplementation(() => void (printer.memory.documents.at(-1)!.outcome = '01'));
  await prints('offline');
  minutesLater(1);
  await prints('lost');
  stack.stop();
  // By now 'offline' is 1439 minutes old and 'lost' 1438, both just short of the 1440 of a full
  // day.
  minutesLater(24 * 60 - 2);
  stack = openStack();
  onPaper.mockReset();
  // Index 1 is 'offline', after 'dinner'. The document of 'lost', at index 2, stays unsent.
  printer.memory.documents[1]!.outcome = '00';
  await prints('next');
  await vi.waitFor(() => expect(copies().map(([, { paymentId }]) => paymentId)).toContain('offline'));
  // Now 'lost' has reached 1440 minutes, and it is reported as a failure instead of being asked
  // for again.
  minutesLater(2);
  await prints('last');
  await vi.waitFor(() => expect(recentDigitalCopyFailures(db, new Date(now))).toMatchObject([{ id: 'lost' }]));
  // Five receipts, five messages: copies of 'dinner', 'offline', 'next' and 'last', and one
  // failure for 'lost'.
  await vi.waitFor(() => expect(copies()).toHaveLength(5));
});

it.each([
  ['a printer that was off all night', {}],
  ['one that another till drives since', { terminalId: 'bar' }],
])('asks %s once more for the copies that it has', async (_which, changes) => {
  const rt = createPaperRt();
  let isDrawn = false;
  const collectDigitalCopy = async () =>
    isDrawn && !rt.isOff
      ? ({ kind: 'file', contentType: 'image/png', base64: 'AAAA' } as const)
      : ({ kind: 'not_ready' } as const);
  const createAdapter = () => ({ ...rt.adapter(), collectDigitalCopy });
  stack.stop();
  setUp({ vendor: 'ditron', ereceiptEnabled: true });
  // A sleep that never ends keeps the first stack from trying again, so the copy is still owed
  // when the next one opens.
  stack = openStack({ createAdapter, sleep: () => new Promise(() => {}) });
  await prints('dinner');
  stack.stop();
  minutesLater(12 * 60);
  setUp({ vendor: 'ditron', ereceiptEnabled: true, ...changes });
  Object.assign(rt, { isOff: true });
  isDrawn = true;
  stack = openStack({ createAdapter });
  // The probe finds out whether the printer answers, and the reconciling then takes up what its
  // receipts still lack.
  const look = async () => {
    await stack.probeAll();
    await stack.receipts.reconcile();
  };
  await look();
  // A printer that is off yields neither a copy nor a failure, so the chance to ask isn't used up.
  expect(copies()).toEqual([]);
  rt.isOff = false;
  await look();
  await vi.waitFor(() => expect(copies()).toMatchObject([['attachReceiptDigitalCopy', { paymentId: 'dinner' }]]));
});

it('tells the cloud that there will be no copy when it refuses the one it got', () => {
  stack.ledger.upsertQueued(receiptOf('dinner'));
  const variables = JSON.stringify({ paymentId: 'dinner', locationId: TILL.locationId, kind: 'sale', url: 'x' });
  // The same refusal may arrive twice, and must still leave a single failure in the outbox.
  for (let answer = 0; answer < 2; answer++) {
    PRINT_LEDGER_MARKS.giveUpDigitalCopy(db, variables, 'digital_copy_url_invalid', AT);
  }
  const failure = { paymentId: 'dinner', kind: 'sale', reason: 'digital_copy_url_invalid' };
  expect(copies()).toMatchObject([['recordReceiptDigitalCopyFailure', failure]]);
});

it('does what the back office wants about digital receipts, and says where that can’t be', async () => {
  await stack.probeOne('rt');
  setUp({ ereceiptEnabled: true });
  await stack.probeOne('rt');
  expect([printer.settings.ereceiptMode, stack.rtSettingAlerts()]).toEqual(['01', []]);

  // Somebody has switched it back at the printer's own keys.
  printer.settings.ereceiptMode = '00';
  // The wish itself hasn't changed since the last probe, so this asks for the printer's settings
  // to be compared anew.
  await stack.probeOne('rt', { recheckSettings: true });
  expect(printer.settings.ereceiptMode).toBe('01');
  expect(stack.rtSettingAlerts()).toMatchObject([{ printerName: 'Banco', outcome: 'reapplied' }]);

  // Whoever stands at the till knows better than the back office, for a while.
  await stack.fiscal.configure('rt', { kind: 'ereceipt', enabled: false });
  // Even a recheck leaves '00' alone while the choice made at the till is fresh.
  await stack.probeOne('rt', { recheckSettings: true });
  expect(printer.settings.ereceiptMode).toBe('00');
  // After a quarter of an hour that choice has run out, and an ordinary probe brings back what the
  // back office wants.
  minutesLater(15);
  await stack.probeOne('rt');
  expect(printer.settings.ereceiptMode).toBe('01');
});

it('restarts a printer that has worked for long, and finds out by itself about the receipt that got lost then', async () => {
  setUp({ restartThreshold: 2 });
  // Spied on the prototype, because the stack makes its adapters itself and the test never holds
  // one.
  const restarts = vi.spyOn(EpsonAdapter.prototype, 'restart');
  await prints('first');
  minutesLater(61);
  await prints('second');
  expect(restarts).not.toHaveBeenCalled();
  await prints('third');
  await vi.waitFor(() => expect(restarts).toHaveBeenCalledOnce());

  // The printer makes this receipt but its answer is cut off, so the ledger can't say whether it
  // exists until the probe.
  printer.next({ kind: 'cut' });
  await prints('lost', 'needs_check');
  await stack.probeOne('rt');
  await prints('next');
  expect(ledgerEntry(db, 'lost')).toMatchObject({ status: 'completed', fiscalNumber: '4', zRepNumber: '1' });
  // Three receipts before, then 'lost' and 'next'. A sixth document would mean that 'lost' was
  // printed twice.
  expect(printer.memory.documents).toHaveLength(5);
});

it('takes a void that the printer had made before the till went dark for what it is', async () => {
  await prints('dinner');
  const cancelled = voidOf('dinner');
  stack.ledger.upsertQueued(cancelled);
  const ends = (status: string) => vi.waitFor(() => expect(ledgerEntry(db, 'dinner_void')!.status).toBe(status));
  // The void gets made, and just the answer is lost: the sale is already void when it is sent
  // again.
  printer.next({ kind: 'cut' });
  await stack.queue.enqueue(cancelled);
  await ends('needs_check');
  // Somebody saw no paper: they are asked again, for the number.
  stack.ledger.markQueued('dinner_void');
  await stack.probeOne('rt');
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner_void')!.error).toMatch(/già annullato — leggi sulla RT/));
  await ends('needs_check');
  // A check found nothing, and sent it back to the printer.
  db.run(`UPDATE print_ledger SET status = 'queued' WHERE id = 'dinner_void'`);
  stack.stop();
  // Nobody puts the void into the queue again: the new stack finds it as queued in the ledger and
  // settles it.
  stack = openStack();
  await ends('completed');
  // The sale and one void; the repeated attempts have added no document.
  expect(printer.memory.documents).toHaveLength(2);
});

it('knows how its printers are, and asks silent ones less and less', async () => {
  const logged = vi.spyOn(log, 'info');
  expect(await stack.probeOne('rt')).toMatchObject({ status: 'read', reading: { reachable: true, health: 'ok' } });
  printer.state.paper = 'low';
  await stack.probeOne('rt');
  await prints('dinner');
  // After the first reading a patch holds just what has changed, so low paper comes alone and the
  // receipt adds nothing.
  expect(heard).toEqual([
    { ereceiptRefusal: null },
    { reachable: true, health: 'ready', paperLow: false },
    { paperLow: true },
  ]);

  await printer.switchOff();
  stack.emitReceipt(receiptPaidHere(db, 'later'));
  await vi.waitFor(() => expect(stack.queue.snapshot().fiscal.unreachable).toBe(true));
  // Watched only from here, after the printer is known to be silent, so that earlier connections
  // don't count.
  const asked = vi.spyOn(EpsonAdapter.prototype, 'connect');
  // Eighteen rounds, ten seconds apart. The gaps between tries grow from 10 to 30 and then 60
  // seconds, so twelve rounds pass without a connection.
  for (let seconds = 0; seconds < 180; seconds += 10) {
    await stack.probeNotReady();
    now += 10_000;
  }
  // At 0, 10, 20, 50, 110 and 170 seconds.
  expect(asked).toHaveBeenCalledTimes(6);
  // Six tries in vain leave two lines in the log, not six.
  expect(logged.mock.calls.filter(([text]) => text === 'risonda: la RT non risponde')).toHaveLength(2);
  expect(heard.at(-1)).toEqual({ reachable: false });
});

it.each([
  ['off', 'questa stampante è disattivata'],
  ['bar', 'questa cassa non guida questa RT'],
  ['nobody', 'nessuna stampante con id nobody'],
])('says why it doesn’t ask a printer: %s', async (id, reason) => {
  setPrinters(db, [
    { id: 'off', enabled: false },
    { id: 'bar', terminalId: 'bar' },
  ]);
  // A printer that isn't asked gives a reason instead of an error, so the caller can show why
  // there is no reading.
  expect(await stack.probeOne(id)).toEqual({ status: 'skipped', reason });
});

it('knows a ticket printer by its last sheet, or by its address', async () => {
  const printers = [
    { id: 'kitchen', name: 'Cucina', connectionType: 'ip', address: '10.0.0.8', port: 9100 },
    { id: 'belt', name: 'Cintura', connectionType: 'bluetooth', address: null, port: null },
  ];
  replaceCatalog(
    db,
    'printer',
    TILL.locationId,
    printers.map((payload) => ({ id: payload.id, payload }) as never),
    AT,
  );
  // The default stack is given no `probeTcp`, and without it a network printer can't be looked at.
  expect(await stack.probeOne('kitchen')).toMatchObject({ reason: 'questa cassa non ha una sonda di rete' });
  const probeTcp = vi.fn<NonNullable<PrintStackDeps['probeTcp']>>(async () => ({ ok: false, reason: 'out_of_paper' }));
  stack.stop();
  stack = openStack({ probeTcp });
  await stack.probeAll();
  // The belt printer has no address, so the network probe is tried for the kitchen alone.
  expect(probeTcp.mock.calls).toEqual([['10.0.0.8', 9100]]);
  // Lists must match in length here, so this also shows that the belt printer gets no reading.
  // Lack of paper counts as not reachable, with its own health.
  expect(stack.printerReadings()).toMatchObject([
    { printerId: 'kitchen', reachable: false, health: 'no_paper' },
    { printerId: 'rt', reachable: true, health: 'ok' },
  ]);
  expect(await stack.probeOne('belt')).toMatchObject({
    reason: 'una stampante bluetooth non si può interrogare senza stamparci sopra',
  });
});
