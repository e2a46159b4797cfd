/*
 * Runs a whole print stack with a local database against printers made of paper, and checks when a
 * day is closed, which Z number each document falls under and what the cloud is told. Only the
 * date is faked: tests set it, `ticks` moves it on by the minute and runs the closure each time,
 * and `sell` sends a receipt and ticks once. The till's memory is in `db`, so `startTill` amounts
 * to a restart that remembers. The printers, the clock and the switches for the back office are
 * shared variables that the stack reads while it runs, so a test can change them halfway.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { RtReconciliationInputRow } from '../../api/operations/payments/receipts';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { attachServerContactRecorder, noteServerDate } from '../../store/server-clock';
import { noteFormerHub, noteFormerHubHeard } from '../../store/settings/former-hubs';
import { writeTerminalClaimLost, writeTerminalTakenOver } from '../../store/settings/session-choice';
import {
  newFiscalTill,
  receiptOf,
  receiptPaidHere,
  setHub,
  setPrinters,
  TILL,
  voidOf,
} from '../fiscal/fiscal-fixtures';
import { ledgerEntry } from '../ledger/ledger-reads';
import { createPrintStack, type PrintStack } from '../stack/print-stack';
import { Z_FAILED } from '../texts/standstill-texts';
import { adapterOf, createPaperRt, type PaperRt } from './closure-fixtures';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

let rt: PaperRt;
/** The house's other printer, where it has one. */
let second: PaperRt;
/**
 * Outlives the stacks of a test: what a till remembers after `startTill` comes from here.
 */
let db: LocalDb;
let stack: PrintStack;
let reports: (readonly RtReconciliationInputRow[])[];

/** By the clocks of the house. */
const itIs = (time: string, day = '05') => void vi.setSystemTime(`2026-03-${day}T${time}:00+01:00`);
/**
 * A real timer of 3 ms, since only Date is faked: it gives promises that nobody awaits the time to
 * go on without moving the clock of the house.
 */
const rest = () => new Promise((resolve) => setTimeout(resolve, 3));
/** The till goes dark before anybody who sleeps wakes up. */
let isGoingDark: boolean;
/** What the back office does with a report. */
let onReport: () => void | Promise<void>;
/** What the back office has set for the location. */
let isWanted: boolean;
/**
 * Stands in for the waits of the stack. It moves the faked clock by the whole wait at once, so a
 * test may be later than its ticks alone would make it. When the till is going dark it never
 * resolves, which freezes whatever was waiting.
 */
const sleep = async (ms: number) => {
  if (isGoingDark) return new Promise<void>(() => {});
  vi.setSystemTime(Date.now() + ms);
  await rest();
};

/**
 * Runs one tick more than the minutes asked for, as the first comes before the clock moves:
 * `ticks()` is a single tick at the present time, `ticks(2)` from 23:57 ticks at 23:57, 23:58 and
 * 23:59, waits of the stack not counted. Each tick is awaited, so a test whose tick hangs must not
 * await this.
 */
async function ticks(minutes = 0): Promise<void> {
  for (let passed = 0; passed <= minutes; passed++) {
    await stack.closure!.tick();
    await rest();
    if (passed < minutes) vi.setSystemTime(Date.now() + MINUTE);
  }
}

/**
 * Takes the database as a parameter so that a second tablet can run beside the till on the same
 * printers.
 */
const openStack = (tablet: LocalDb): PrintStack =>
  createPrintStack(tablet, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    // The function reads `rt` and `second` when it is called, not when the stack is made: a test
    // can put another printer in their place without a restart.
    createAdapter: () => adapterOf(({ id }) => (id === 'second' ? second : rt)),
    sleep,
    closureServer: {
      // 23:57 is the hour that the tests work towards: nothing is due at 23:56, and what is sold
      // between the Z and midnight has to wait.
      autoZClosure: async () => ({ enabled: isWanted, time: '23:57' }),
      documentContent: async (_location, url) => rt.documentAt(url),
      async report(_location, rows) {
        // Pushed before `onReport` is awaited, so a test sees the report even when the back office
        // never answers.
        reports.push(rows);
        await onReport();
      },
    },
  });

/**
 * Stops the old stack first, or two would tick on one database. No tick is made here: until the
 * test makes one, the new till hasn't looked at its printers and keeps back what it sells.
 */
function startTill(): void {
  stack?.stop();
  isGoingDark = false;
  stack = openStack(db);
}

beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  // Timers stay real: with them faked, `rest` and `vi.waitUntil` would wait for ever.
  vi.useFakeTimers({ toFake: ['Date'] });
  itIs('20:00');
  reports = [];
  isWanted = true;
  onReport = () => {};
  // Both printers begin with 11 closures behind them, so documents carry Z number 12 until the
  // first Z, and `closures` is 12 after it.
  rt = createPaperRt();
  second = createPaperRt('99MEY012346');
  db = newFiscalTill([{ id: 'rt' }]);
  startTill();
  // The first look at the printers. Without it the first sale of each test would stay queued for
  // one tick more.
  await ticks();
});
afterEach(() => {
  stack.stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The second that passes first gives each sale a time of its own. It promises no print: with the
 * printer off or the day held, the receipt is still queued when this returns.
 */
async function sell(id: string): Promise<void> {
  vi.setSystemTime(Date.now() + 1000);
  stack.emitReceipt({ ...receiptPaidHere(db, id), jobAt: new Date().toISOString() });
  await rest();
  await ticks();
}
const statusOf = (id: string) => ledgerEntry(db, id)!.status;
/**
 * Reads the commands that wait for the cloud in `db` and doesn't merge equal ones, so ['12'] means
 * that the Z was told exactly once and ['12', '12'] that there were two messages.
 */
const dayCloses = () =>
  db
    .all<{ variables: string }>(`SELECT variables FROM outbox_command WHERE kind = 'recordFiscalDayClose'`)
    .map(({ variables }) => (JSON.parse(variables) as { zNumber: string }).zNumber);
/**
 * Takes the last row of each report as its outcome, so a report without rows would throw here.
 */
const outcomes = () => reports.map((rows) => rows.at(-1)!.outcome);

// The Z at 23:57 makes 12 closures, but the phase stays 'holding' until midnight: 'grappa', sold
// at about 23:59, waits and prints after 00:01 under number 13. Printed at once, it would have
// fallen on a day that was already closed.
it('closes the day at night; what is sold until midnight belongs to the next', async () => {
  await sell('dinner');
  itIs('23:57');
  await ticks(2);
  expect([rt.closures, dayCloses(), stack.closure!.phase()]).toEqual([12, ['12'], 'holding']);
  await sell('grappa');
  expect([statusOf('grappa'), stack.queue.snapshot().fiscal.waiting]).toEqual(['queued', 1]);
  itIs('00:01', '06');
  await ticks(1);
  expect(rt.documents.map(({ zNumber }) => zNumber)).toEqual([12, 13]);
  expect([outcomes().includes('z_done'), stack.closure!.phase()]).toEqual([true, 'idle']);
});

// 'dinner' is under 12 and 'breakfast' under 13, which proves that the Z came between them. With
// the printer off during the first tick, the till finds out about yesterday only when the receipt
// is already waiting.
it.each([false, true])(
  'closes in the morning what nobody closed at night, before anything else prints (printer switched on last: %s)',
  async (isLate) => {
    await sell('dinner');
    itIs('09:00', '06');
    rt.isOff = isLate;
    startTill();
    await ticks();
    rt.isOff = false;
    await sell('breakfast');
    await ticks(3);
    expect(rt.documents.map(({ zNumber }) => zNumber)).toEqual([12, 13]);
  },
);

// The night of the 5th was closed properly, so nothing is owed however many days pass. After each
// sale 21 ticks give the closure its chance: a Z in the middle would put a later receipt under 14
// instead of 13.
it.each([
  ['the till was off on the day of rest', '07'],
  ['the house was on holiday', '14'],
])('closes nothing in the middle of service because %s', async (_why, day) => {
  await sell('dinner');
  itIs('23:57');
  await ticks(2);
  itIs('12:00', day);
  startTill();
  await ticks(2);
  for (const id of ['starter', 'lunch', 'coffee']) {
    await sell(id);
    await ticks(20);
  }
  expect(rt.documents.map(({ zNumber }) => zNumber)).toEqual([12, 13, 13, 13]);
});

// The minutes decide how far the night of the 6th gets while the printer is off: after four the Z
// is owed, after one the closure has only begun. Both are stale on the 12th, when the printer's
// own counters have to decide.
it.each([
  ['this till while its printer owed the Z', 4, true],
  ['this till while it was about to close the day', 1, true],
  ['the hub while it was about to close the day', 1, false],
])('closes nothing in the middle of service because another was %s', async (_what, minutes, isTakenOver) => {
  await sell('dinner');
  itIs('23:57');
  await ticks(4);
  itIs('20:00', '06');
  await ticks(2);
  await sell('supper');
  rt.isOff = true;
  await sell('limoncello');
  itIs('23:57', '06');
  await ticks(minutes);
  itIs('20:00', '12');
  rt.isOff = false;
  // This till knows of 12 closures. The other six and the 500 in the new day are somebody else's,
  // so closing now for the sake of the 6th would cut that day in two.
  rt.closures = 18;
  rt.sellElsewhere(500);
  if (isTakenOver) writeTerminalTakenOver(db, true);
  else noteFormerHub(db, TILL.locationId, 'bar');
  startTill();
  await ticks(3);
  await sell('coffee');
  await ticks(5);
  expect([rt.closures, statusOf('coffee')]).toEqual([18, 'completed']);
  // The old debt is dropped, not the habit: the following night is closed as usual, from 18 to 19.
  itIs('23:57', '12');
  await ticks(4);
  expect(rt.closures).toBe(19);
});

// Here no earlier Z of this till exists to compare with: the printer was off on the only night the
// till has seen. The 18 closures found later still have to settle that night.
it('closes nothing in the middle of service because its printer was off on its first night, and others have closed since', async () => {
  await sell('dinner');
  rt.isOff = true;
  itIs('23:57');
  await ticks(4);
  itIs('20:00', '12');
  rt.isOff = false;
  rt.closures = 18;
  rt.sellElsewhere(500);
  startTill();
  await ticks(3);
  await sell('coffee');
  await ticks(5);
  expect([rt.closures, statusOf('coffee')]).toEqual([18, 'completed']);
});

it('closes nothing in the middle of service because the clock of the till has jumped by days', async () => {
  const stopKeepingTime = attachServerContactRecorder(db);
  noteServerDate(new Date().toUTCString());
  await sell('starter');
  // The till jumps from the 5th to the 15th and the printer is put ten days behind it, so it still
  // shows 20:10 on the 5th. By the printer no day has ended, and 21 ticks must leave its closures
  // at 11.
  rt.behindMs = 10 * DAY;
  itIs('20:10', '15');
  await ticks(20);
  await sell('coffee');
  stopKeepingTime();
  expect([rt.closures, statusOf('coffee')]).toEqual([11, 'completed']);
});

// The other way round: the printer already shows the 15th while the till starts on the 5th with an
// empty database, and the server's date puts the till right only after its first ticks. That
// correction looks like ten days gone by, and must not count as a night that nobody closed.
it('closes nothing in the middle of service because the till has begun with a clock that is days behind', async () => {
  rt.behindMs = -10 * DAY;
  rt.sellElsewhere(500);
  db = newFiscalTill([{ id: 'rt' }]);
  const stopKeepingTime = attachServerContactRecorder(db);
  startTill();
  await ticks(1);
  noteServerDate(new Date(Date.now() + 10 * DAY).toUTCString());
  await ticks(20);
  stopKeepingTime();
  expect(rt.closures).toBe(11);
});

it('makes one Z where the tablet of before still takes itself for the till, and closes the day by the same clock', async () => {
  await sell('dinner');
  const spareDb = newFiscalTill([{ id: 'rt' }]);
  writeTerminalTakenOver(spareDb, true);
  const spare = openStack(spareDb);
  // Both ticks run at once, so the two tablets can interleave at each await, between reading the
  // counters and printing the Z too. `dayCloses` looks at the database of the till alone, not at
  // the spare's.
  const tickBoth = () => Promise.all([stack, spare].map(({ closure }) => closure!.tick()));
  await tickBoth();
  itIs('23:57');
  for (let minute = 0; minute < 4; minute++) {
    await tickBoth();
    vi.setSystemTime(Date.now() + MINUTE);
  }
  spare.stop();
  expect([rt.closures, dayCloses()]).toEqual([12, ['12']]);
});

// Each case leaves one entry that can't be settled. Four minutes from 23:57 lead to 00:01, and
// from then on 'grappa' has to print, whatever became of that entry.
describe('what nobody has settled keeps no day from ending', () => {
  it.each<[string, () => Promise<unknown>]>([
    [
      'a void that the printer refuses',
      async () => {
        stack.ledger.upsertQueued(voidOf('wine'));
        db.run(`UPDATE print_ledger SET status = 'failed', error = 'sconosciuto' WHERE id = 'wine_void'`);
      },
    ],
    [
      'a receipt that may be out, and no internet to ask what the printer has',
      async () => {
        // The error is what `fetch` throws without a network. It has to be in place before the
        // sale, or the lost receipt could be looked up in time.
        vi.spyOn(rt, 'documentAt').mockImplementation(() => {
          throw new TypeError('fetch failed');
        });
        rt.loses = 'answer';
        await sell('dinner');
      },
    ],
    [
      'a void for a printer that is off for good',
      async () => {
        rt.isOff = true;
        const annulment = { ...voidOf('lunch'), jobAt: new Date().toISOString() };
        stack.ledger.upsertQueued(annulment);
        // Not awaited: the printer is off, so the job may not end while the test runs.
        void stack.queue.enqueue(annulment);
      },
    ],
  ])('%s', async (_what, leave) => {
    setPrinters(db, [{ id: 'rt' }, { id: 'second' }]);
    await sell('lunch');
    await sell('wine');
    await leave();
    // Counted after `leave`, which may print something itself. Exactly one more document over both
    // printers means that 'grappa' came out once and nothing else was repeated.
    const printed = rt.documents.length;
    itIs('23:57');
    await ticks(4);
    await sell('grappa');
    await ticks(5);
    expect([statusOf('grappa'), second.documents.length + rt.documents.length]).toEqual(['completed', printed + 1]);
  });
});

describe('another printer', () => {
  beforeEach(() => setPrinters(db, [{ id: 'rt' }, { id: 'second' }]));

  it.each<[string, () => void]>([
    ['is switched off right after its Z', () => {}],
    ['is gone for good', () => setPrinters(db, [{ id: 'second' }])],
  ])('prints the next day though the first %s', async (_what, leave) => {
    await sell('dinner');
    itIs('23:57');
    // A single tick makes the Z, and the printer is gone before the till can tick again. The next
    // day has to begin on the second one, which prints 'grappa'.
    await ticks();
    rt.isOff = true;
    leave();
    await ticks(4);
    await sell('grappa');
    await ticks(5);
    expect([rt.closures, second.documents.length]).toEqual([12, 1]);
    rt.isOff = false;
    await ticks(10);
    // Nobody closes an empty day, and nobody forgets a full one.
    expect([rt.closures, dayCloses()]).toEqual([12, ['12']]);
  });

  it('gets no second Z where another tablet takes itself for the till, and closes it in the same minute', async () => {
    second.sellElsewhere(500);
    await sell('dinner');
    // Taken out before `rt.adapter` is replaced: the wrapper would otherwise call itself without
    // end.
    const { adapter } = rt;
    rt.adapter = () => ({
      ...adapter(),
      printZReport() {
        // The other tablet closes the second printer at the very moment the first prints its Z.
        // This till planned to take it from 11 to 12, finds 12 and must leave it there: 13 would
        // be a Z of an empty day. Both closures are still told to the cloud.
        second.closures++;
        return adapter().printZReport();
      },
    });
    itIs('23:57');
    await ticks(4);
    expect([rt.closures, second.closures, dayCloses()]).toEqual([12, 12, ['12', '12']]);
  });

  it.each([false, true])(
    'goes on with its day when the till’s own takes nothing before its Z in the middle of service (switched off: %s)',
    async (isOff) => {
      setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }, { id: 'second' }]);
      await sell('starter');
      const lunch = receiptOf('lunch');
      // The payload is a JSON string, so it is taken apart and put together again to look paid at
      // the bar. That sends 'lunch' to the second printer, as the first belongs to this till.
      const payload = JSON.stringify({ ...JSON.parse(lunch.payload), paymentTerminalId: 'bar' });
      const paidAtBar = { ...lunch, payload, jobAt: new Date().toISOString() };
      stack.ledger.upsertQueued(paidAtBar);
      void stack.queue.enqueue(paidAtBar);
      await ticks(1);
      rt.needsClosure = true;
      second.isOff = isOff;
      startTill();
      await sell('coffee');
      await ticks(5);
      second.isOff = false;
      await ticks(20);
      // Only the printer that asked for its Z gets one, from 11 to 12. The second keeps its one
      // document and its open day, even if it couldn't be asked at the time.
      expect([second.documents.length, rt.closures, second.closures]).toEqual([1, 12, 11]);
    },
  );

  it('is left in peace when it is switched on in the middle of service with yesterday’s documents', async () => {
    await sell('dinner');
    rt.isOff = true;
    itIs('12:00', '06');
    startTill();
    await sell('starter');
    await ticks(3);
    rt.isOff = false;
    await ticks(20);
    await sell('coffee');
    await ticks(3);
    // The printer that comes back gets one Z for yesterday's 'dinner'. The other has been selling
    // today and stays at 11, so the Z of one doesn't drag the other along.
    expect([rt.closures, second.closures, statusOf('coffee')]).toEqual([12, 11, 'completed']);
  });
});

it('counts nothing of the old printer for the one that stands in its place', async () => {
  await sell('dinner');
  rt.isOff = true;
  itIs('11:00', '06');
  // The new printer has another serial number and takes over the same id while the till runs on.
  // Had 'dinner' been counted for it, or the 500 taken for too many, the phase would not be 'idle'
  // at the end.
  rt = createPaperRt('99MEY099999');
  // It has served elsewhere today.
  rt.sellElsewhere(500);
  for (const id of ['lunch', 'wine', 'coffee']) {
    await sell(id);
    await ticks(20);
  }
  expect([stack.closure!.phase(), statusOf('coffee')]).toEqual(['idle', 'completed']);
  itIs('23:57', '06');
  await ticks(3);
  expect(rt.closures).toBe(12);
});

it('tells the cloud of each closed day where a new printer counts as the old one did, and only others have printed', async () => {
  await sell('dinner');
  itIs('23:57');
  await ticks(4);
  itIs('20:00', '06');
  rt = createPaperRt('99MEY099999');
  rt.sellElsewhere(500);
  await ticks(20);
  itIs('23:57', '06');
  await ticks(4);
  // Both Zs have number 12, one from each printer. The two distinct ids show that the second
  // message can't be taken for a repeat of the first, as it could if the id rested on the number
  // alone.
  const told = db.all<{ id: string }>(
    `SELECT DISTINCT variables ->> '$.id' AS id FROM outbox_command WHERE kind = 'recordFiscalDayClose'`,
  );
  expect([dayCloses(), told.length]).toEqual([['12', '12'], 2]);
});

it('doesn’t close the day at dinner because somebody has set the clock of the till', async () => {
  await sell('dinner');
  // 237 minutes are 3 hours and 57: when the till says 23:58, the printer says 20:01. The reckoned
  // clock makes the closure look due, and the reading taken before anything closes calls it off.
  rt.behindMs = 237 * MINUTE;
  itIs('23:58');
  await ticks(3);
  await sell('grappa');
  expect([rt.closures, statusOf('grappa')]).toEqual([11, 'completed']);
});

it('still closes the day when the till goes dark while it reports a Z before it', async () => {
  rt.isOff = true;
  await sell('dinner');
  itIs('23:58');
  await ticks();
  // The printer is empty, as it was off for 'dinner', and wants a Z before it takes anything. That
  // Z is number 12, so 'dinner' prints under 13 and the closure of the day then brings the
  // closures to 13.
  Object.assign(rt, { isOff: false, needsClosure: true });
  onReport = () => new Promise(() => {});
  // Not awaited, because the report inside the tick never ends. `waitUntil` goes on once the
  // report of the Z has been pushed, and the restart then finds a till that died in the middle of
  // it.
  void ticks(2);
  await vi.waitUntil(() => outcomes().at(-1) === 'z_done');
  onReport = () => {};
  startTill();
  await ticks(2);
  await vi.waitUntil(() => rt.documents.length > 0);
  await ticks(5);
  expect([rt.documents.map(({ zNumber }) => zNumber), rt.closures]).toEqual([[13], 13]);
});

// With the closure off, the step stands down before it looks at any printer, so it has to release
// the waiting receipt itself.
it('prints what waited for a first look at the printers, though the closure was switched off meanwhile', async () => {
  isWanted = false;
  startTill();
  await sell('breakfast');
  expect(statusOf('breakfast')).toBe('completed');
});

it('prints what waited for a first look at the printers, though another device has taken the till meanwhile', async () => {
  startTill();
  stack.emitReceipt(receiptPaidHere(db, 'breakfast'));
  await rest();
  expect(statusOf('breakfast')).toBe('queued');
  // From here on the step lets go instead of reading the printers. The tick that notices this must
  // also free what was kept back for the first look.
  writeTerminalClaimLost(db, true);
  await ticks();
  expect(statusOf('breakfast')).toBe('completed');
});

describe('a receipt that nobody is sure of', () => {
  // Two documents at the end in both cases: a blind reprint of a receipt that is already out would
  // make three, and giving up on one that isn't would leave one.
  it.each(['answer', 'unprinted'] as const)('is found out by the printer’s own memory: %s', async (loses) => {
    await sell('before');
    rt.loses = loses;
    await sell('dinner');
    expect(statusOf('dinner')).toBe('needs_check');
    await ticks(5);
    expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'completed', fiscalNumber: '2', zRepNumber: '12' });
    expect(rt.documents).toHaveLength(2);
  });

  // No receipt came before this one, so the serial number can't be copied from an earlier answer
  // and has to come from the printer itself.
  it('is reported with the printer’s own serial number when it is its first', async () => {
    rt.loses = 'answer';
    await sell('dinner');
    await ticks(5);
    expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'completed', printerSerial: '99MEY012345' });
  });

  it.each<[string, () => Promise<void>]>([
    ['by hand', () => stack.closure!.manualZ('rt', () => stack.fiscal.zReport('rt'))],
    ['at the printer itself', async () => void rt.closures++],
  ])('doesn’t print again after a Z %s', async (_how, close) => {
    await sell('before');
    itIs('20:30');
    rt.loses = 'answer';
    // Sent without `sell`, which would tick and let the till find the receipt before the Z. With
    // the Z in between, it stays 'needs_check' through 41 ticks and isn't printed a second time.
    stack.emitReceipt(receiptPaidHere(db, 'dinner'));
    await rest();
    await close();
    await ticks(40);
    expect([statusOf('dinner'), rt.documents.length]).toEqual(['needs_check', 2]);
  });
});

describe('a Z without an answer', () => {
  it.each<[string, () => Promise<unknown>]>([
    ['by hand', () => stack.closure!.manualZ('rt', () => stack.fiscal.zReport('rt'))],
    ['from the back office', () => stack.closure!.forceZ()],
    [
      'right before the till goes dark',
      async () => {
        itIs('23:58');
        // The wait within the closure never ends, so this tick hangs for good and isn't awaited.
        // `startTill` lifts the darkness for the next stack.
        isGoingDark = true;
        void stack.closure!.tick();
        await rest();
        startTill();
        // Two ticks a minute apart: a Z that has just been sent is read again only after a delay,
        // so the first tick may still be too soon.
        await ticks(1);
      },
    ],
  ])('closes the day in the cloud as well: %s', async (_how, close) => {
    await sell('dinner');
    // Set before the Z, so it is the Z whose answer gets lost. The counter of the printer is then
    // all that shows that the day was closed.
    rt.loses = 'answer';
    await close();
    expect([rt.closures, dayCloses()]).toEqual([12, ['12']]);
  });
});

it('says that the day can’t be closed while guests wait for a printer that refuses its Z', async () => {
  await sell('dinner');
  const { adapter } = rt;
  rt.adapter = () => ({
    ...adapter(),
    // A refusal that arrives as an answer, not as an exception: the Z surely didn't happen and the
    // day stays open.
    printZReport: async () => ({ success: false, error: 'errore 16', at: new Date().toISOString() }),
  });
  itIs('23:57');
  await ticks(5);
  itIs('12:00', '06');
  await sell('lunch');
  await ticks(5);
  // 'lunch' can't print before yesterday is closed, and the trouble shown must name the failed Z.
  // A Z by hand clears both: the receipt prints and the text goes back to null.
  expect([statusOf('lunch'), stack.fiscalTrouble()]).toEqual(['queued', Z_FAILED]);
  rt.adapter = adapter;
  await stack.closure!.manualZ('rt', () => stack.fiscal.zReport('rt'));
  await ticks(1);
  expect([statusOf('lunch'), stack.fiscalTrouble()]).toEqual(['completed', null]);
});

it('closes by hand once for two people who ask for it at once', async () => {
  await sell('dinner');
  const close = () => stack.closure!.manualZ('rt', () => stack.fiscal.zReport('rt'));
  // Both calls start before either has ended. A second Z would make 13 closures and a second
  // message to the cloud.
  await Promise.all([close(), close()]);
  expect([rt.closures, dayCloses()]).toEqual([12, ['12']]);
});

// Each waits for the other: the receipt can't print before the Z, and the Z must not wait until
// the queue is empty. 'coffee' under 13 shows that the Z went first.
it('closes a printer that takes nothing before its Z, though a receipt waits for it', async () => {
  await sell('dinner');
  rt.isOff = true;
  await sell('coffee');
  itIs('09:00', '06');
  Object.assign(rt, { isOff: false, needsClosure: true });
  startTill();
  await ticks(5);
  expect([statusOf('coffee'), rt.documents.map(({ zNumber }) => zNumber)]).toEqual(['completed', [12, 13]]);
});

it('tells the cloud once of a Z after which the till goes dark', async () => {
  await sell('dinner');
  const { adapter } = rt;
  // The question after the Z never gets an answer, so the till stops once the closure is in the
  // outbox but before its tick is done. The restarted till must see that this Z has been told.
  rt.adapter = () => ({ ...adapter(), queryHealth: () => new Promise(() => {}) });
  itIs('23:57');
  void stack.closure!.tick();
  await vi.waitUntil(() => dayCloses().length > 0);
  rt.adapter = adapter;
  startTill();
  await ticks(2);
  expect([rt.closures, dayCloses()]).toEqual([12, ['12']]);
});

it('tells the cloud once of a Z during which a spare tablet goes dark that has sold nothing yet', async () => {
  rt.sellElsewhere(500);
  db = newFiscalTill([{ id: 'rt' }]);
  writeTerminalTakenOver(db, true);
  startTill();
  await ticks(1);
  rt.loses = 'answer';
  isGoingDark = true;
  void stack.closure!.forceZ();
  // Waits for the printer, not for the till: the Z is made, and the till that asked for it is
  // frozen without knowing.
  await vi.waitUntil(() => rt.closures === 12);
  startTill();
  // A probe and then three ticks all meet the finished Z, and between them they may tell it once.
  await stack.probeAll();
  await ticks(2);
  expect(dayCloses()).toEqual(['12']);
});

it('tells the cloud once of a Z on a printer that says who it is with its Z alone, and has printed nothing for this till', async () => {
  rt.sellElsewhere(500);
  const { adapter } = rt;
  rt.adapter = () => {
    const { printZReport, readCounters, ...printer } = adapter();
    return {
      ...printer,
      // The counters name no serial number and the answer to the Z does, so what the till knows of
      // the printer changes halfway through the closure. The Z must not count as two because of
      // that.
      printZReport: async () => ({ ...(await printZReport()), printerSerialNumber: '99MEY012345' }),
      readCounters: async () => ({ ...(await readCounters!()), serialNumber: null }),
    };
  };
  db = newFiscalTill([{ id: 'rt' }]);
  writeTerminalTakenOver(db, true);
  startTill();
  await ticks(1);
  await stack.closure!.forceZ();
  expect([rt.closures, dayCloses()]).toEqual([12, ['12']]);
});

describe('a printer with more documents than anybody sent', () => {
  it('blocks the location until somebody takes them as they are', async () => {
    await sell('dinner');
    // One document more than this till has sent. The block holds back both 'coffee' and a forced Z
    // until `releaseBlock`, and the day can then be closed as usual.
    rt.sellElsewhere(500);
    await ticks(20);
    expect([stack.closure!.phase(), outcomes().at(-1)]).toEqual(['blocked_over', 'over']);
    await sell('coffee');
    expect(await stack.closure!.forceZ()).toMatchObject({ error: expect.stringMatching(/^sede bloccata/) });
    expect(statusOf('coffee')).toBe('queued');
    expect(await stack.closure!.releaseBlock()).toEqual({ ok: true });
    await ticks(1);
    expect(statusOf('coffee')).toBe('completed');
    itIs('23:57');
    await ticks(2);
    expect(rt.closures).toBe(12);
  });

  it('is left in peace though a till that has just started keeps a receipt waiting', async () => {
    await sell('dinner');
    rt.sellElsewhere(500);
    startTill();
    await sell('coffee');
    expect([stack.closure!.phase(), statusOf('coffee')]).toEqual(['blocked_over', 'queued']);
    // Spied on only now, so that the sale and the start don't count: in the two ticks that follow,
    // a waiting receipt is no reason to ask a blocked printer.
    const asked = vi.spyOn(rt, 'adapter');
    await ticks(1);
    expect(asked).not.toHaveBeenCalled();
  });

  it('prints after the release what was let go for a closure that is under way', async () => {
    await sell('dinner');
    rt.loses = 'unprinted';
    await sell('supper');
    rt.sellElsewhere(5000);
    itIs('23:58');
    await ticks(1);
    expect(stack.closure!.phase()).toBe('blocked_over');
    // Put back in the queue while the closure is blocked. The release has to lead back into that
    // closure, with 'supper' printed and one Z made, and not forget either.
    stack.ledger.markQueued('supper');
    await rest();
    await stack.closure!.releaseBlock();
    await ticks(5);
    expect([statusOf('supper'), rt.closures]).toEqual(['completed', 12]);
  });

  it('is taken as it is also when it was off while somebody said so', async () => {
    await sell('dinner');
    rt.sellElsewhere(500);
    await ticks(20);
    rt.isOff = true;
    // The printer can't be read at this moment, so the consent has to be remembered until it
    // answers. Its extra document then counts as 'balanced' and doesn't block again.
    await stack.closure!.releaseBlock();
    rt.isOff = false;
    await ticks(20);
    expect([stack.closure!.phase(), reports.at(-1)!.at(-1)!.outcome]).toEqual(['idle', 'balanced']);
  });

  it.each<[string, () => void, () => void]>([
    ['another till was the hub', () => setHub(db, 'bar'), () => setHub(db, TILL.terminalId)],
    ['another device was this till', () => writeTerminalClaimLost(db, true), () => writeTerminalClaimLost(db, false)],
  ])('is nothing strange where %s in between', async (_what, leave, comeBack) => {
    await sell('dinner');
    leave();
    // This tick is needed: while the till isn't in charge, the step notes that strangers may print
    // from now on. Without it the change back and forth would go unnoticed and the 500 would
    // block.
    await ticks(1);
    rt.sellElsewhere(500);
    comeBack();
    await ticks(20);
    await sell('coffee');
    itIs('23:57');
    await ticks(2);
    expect([statusOf('coffee'), rt.closures]).toEqual(['completed', 12]);
  });

  it.each([false, true])(
    'is nothing strange where the hub moved while the till was off (learned late: %s)',
    async (isLate) => {
      await sell('dinner');
      // Stopped before the foreign sale, so the till meets it only at its next start. If it hears
      // of the other hub too late, it blocks first and has to lift the block by itself.
      stack.stop();
      rt.sellElsewhere(500);
      const learn = () => noteFormerHubHeard(db, TILL.locationId, 'bar', Date.now());
      if (!isLate) learn();
      startTill();
      await ticks();
      expect(stack.closure!.phase()).toBe(isLate ? 'blocked_over' : 'idle');
      if (isLate) learn();
      await sell('coffee');
      await ticks(1);
      expect(statusOf('coffee')).toBe('completed');
      // The back office hears what was taken as it is.
      expect(reports.flat().some(({ detail }) => detail?.includes('"baseline":["rt"]'))).toBe(true);
    },
  );

  it.each<[string, boolean, () => void]>([
    ['the old hub', true, () => noteFormerHub(db, TILL.locationId, 'bar')],
    ['another tablet that sold as this till', false, () => writeTerminalTakenOver(db, true)],
  ])('is nothing strange for two weeks where it may be from %s', async (_who, isHub, change) => {
    await sell('dinner');
    change();
    rt.sellElsewhere(500);
    await ticks(20);
    expect(stack.closure!.phase()).toBe('idle');
    itIs('23:57');
    await ticks(5);
    itIs('09:00', '06');
    await sell('breakfast');
    // A guest of yesterday gets the money back.
    rt.voidElsewhere(500);
    await ticks(20);
    rt.sellElsewhere(500);
    await ticks(20);
    expect([rt.closures, stack.closure!.phase()]).toEqual([12, 'idle']);
    // Fifteen days after the change on the 5th, so the two weeks are over and a foreign sale
    // blocks in both cases. Until then sales and voids from elsewhere were taken as they came.
    itIs('20:00', '20');
    await sell('dessert');
    rt.voidElsewhere(500);
    await ticks(20);
    // What a till has issued as the hub it voids whenever a guest gets the money back.
    expect(stack.closure!.phase()).toBe(isHub ? 'idle' : 'blocked_over');
    rt.sellElsewhere(500);
    await ticks(20);
    expect(stack.closure!.phase()).toBe('blocked_over');
  });

  it('is nothing strange in those weeks when the clock of the device was days ahead for a moment', async () => {
    const stopKeepingTime = attachServerContactRecorder(db);
    noteServerDate(new Date().toUTCString());
    noteFormerHub(db, TILL.locationId, 'bar');
    await sell('dinner');
    // By this clock the two weeks since the 5th are over. On the 10th, once the clock is right
    // again, they must still be running: a moment in the future may not use them up.
    itIs('20:05', '20');
    await sell('coffee');
    itIs('20:10', '10');
    noteServerDate(new Date().toUTCString());
    rt.sellElsewhere(500);
    startTill();
    await ticks();
    stopKeepingTime();
    expect(stack.closure!.phase()).toBe('idle');
  });

  it('is nothing strange where it voids what the old hub sold for an amount that only that one knows', async () => {
    rt.sellElsewhere(500);
    noteFormerHub(db, TILL.locationId, 'bar');
    await ticks(20);
    // Points at the document that was sold elsewhere, the first one under Z 12. The void has to go
    // through although this till has no sale of its own to match it with.
    const originalReceipt = {
      fiscalNumber: '1',
      zRepNumber: '12',
      fiscalDate: '05032026',
      printerSerial: '99MEY012345',
    };
    const annulment = { ...voidOf('lunch', { originalReceipt }), jobAt: new Date().toISOString() };
    stack.ledger.upsertQueued(annulment);
    void stack.queue.enqueue(annulment);
    await ticks(1);
    expect(statusOf('lunch_void')).toBe('completed');
    itIs('23:57');
    await ticks(2);
    expect(rt.closures).toBe(12);
  });

  it('is nothing strange either when the till was off meanwhile, and is taken back from that device', async () => {
    await sell('dinner');
    stack.stop();
    rt.sellElsewhere(500);
    // Written after the foreign sale but before the start, so the very first tick already knows of
    // the other device and takes the printer's count as it is.
    writeTerminalTakenOver(db, true);
    startTill();
    await sell('coffee');
    await ticks(2);
    expect(statusOf('coffee')).toBe('completed');
  });

  it('is nothing strange either when the till learns only then that another device has been at work', async () => {
    await sell('dinner');
    stack.stop();
    rt.sellElsewhere(500);
    startTill();
    await ticks();
    expect(stack.closure!.phase()).toBe('blocked_over');
    writeTerminalClaimLost(db, true);
    // Lets the step run once while the till is lost: it lifts the block and notes that the surplus
    // may be the other device's. When the till is given back, 'coffee' prints without anybody
    // releasing anything.
    await ticks();
    writeTerminalClaimLost(db, false);
    await sell('coffee');
    await ticks(2);
    expect(statusOf('coffee')).toBe('completed');
  });
});
