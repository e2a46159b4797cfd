import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { runningClock } from '../../platform/running-clock/index';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogPrinter } from '../../store/catalogue/records';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { attachServerContactRecorder, houseInstant, noteServerDate } from '../../store/server-clock';
import { noteTakeOver } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { createPaperRt } from '../closure/closure-fixtures';
import { AT, receiptOf, receiptPaidHere, setPrinters, TILL } from '../fiscal/fiscal-fixtures';
import { ledgerMarkNeedsCheck } from '../ledger/ledger-moves';
import { recordJob } from '../ledger/record-job';
import { ledgerEntry } from '../ledger/ledger-reads';
import { readUnsettledJobs } from '../unsettled/unsettled-jobs';
import { createPrintStack, type PrintStack } from './print-stack';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const EVENING = Date.parse(AT);

const ticket = (dedupKey: string) => ({
  dedupKey,
  orderId: 'order',
  firedAt: AT,
  items: [
    {
      name: 'Pizza',
      quantity: 1,
      note: null,
      primaryDepartmentIds: ['oven'],
      secondaryDepartmentIds: [],
      modifiers: [],
    },
  ],
});

let db: LocalDb;
let detach: () => void;
let stack: PrintStack;
let sheets: number;
let isPrinterOn: boolean;
let rt: ReturnType<typeof createPaperRt>;
const receiptStates = vi.fn(async () => []);

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  vi.useFakeTimers({ now: EVENING - DAY });
  db = openTillDb(':memory:');
  setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }]);
  const put = (kind: 'printer' | 'terminalPrinterDepartment' | 'department', payload: object) =>
    replaceCatalog(db, kind, TILL.locationId, [{ id: 'oven', payload: payload as never }], AT);
  put('printer', { id: 'oven', name: 'Forno', lineWidth: 48 } as CatalogPrinter);
  put('terminalPrinterDepartment', { ...TILL, printerId: 'oven', departmentId: 'oven', copies: 1 });
  put('department', { id: 'oven', name: 'Forno' });
  writeSetting(db, SETTING_KEYS.routingSyncedAt, AT);
  detach = attachServerContactRecorder(db);
  answer(EVENING - DAY);
  rt = createPaperRt();
  sheets = 0;
  isPrinterOn = true;
  receiptStates.mockClear();
});

afterEach(() => {
  stack.stop();
  detach();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The cloud says what time it is. */
const answer = (at: number) => noteServerDate(new Date(at).toUTCString());

/** The device was off, and its clock shows something else now. */
function startAnew(deviceShows: number): void {
  stack?.stop();
  detach();
  vi.spyOn(runningClock, 'boot', 'get').mockReturnValue(`started at ${deviceShows}`);
  vi.setSystemTime(deviceShows);
  detach = attachServerContactRecorder(db);
  stack = createPrintStack(db, TILL.locationId, TILL.terminalId, {
    createAdapter: rt.adapter,
    server: { receiptStates } as never,
    async send() {
      if (!isPrinterOn) return { ok: false, reason: 'unreachable' };
      sheets += 1;
      return { ok: true };
    },
  });
}

it.each([3 * HOUR, -3 * HOUR, 10 * DAY, -10 * DAY, -EVENING])(
  'prints tonight’s dishes and receipts by a clock that is %i ms off, until the cloud corrects it',
  async (offMs) => {
    startAnew(EVENING + offMs);
    isPrinterOn = false;
    stack.printTicket(ticket('pizza'));
    stack.emitReceipt({ ...receiptPaidHere(db, 'dinner'), jobAt: new Date().toISOString() });
    await vi.advanceTimersByTimeAsync(60_000);
    vi.setSystemTime(EVENING + 60_000);
    answer(EVENING + 60_000);
    isPrinterOn = true;
    await vi.advanceTimersByTimeAsync(60_000);
    expect([sheets, rt.documents.length]).toEqual([1, 1]);
    expect(receiptStates).not.toHaveBeenCalled();
    void stack.purgeLedger();
    await vi.advanceTimersByTimeAsync(60_000);
    for (const id of ['pizza', 'dinner']) {
      const { status, jobAt, completedAt } = ledgerEntry(db, id)!;
      expect(status).toBe('completed');
      for (const at of [jobAt, completedAt!]) expect(Math.abs(Date.parse(at) - EVENING)).toBeLessThan(5 * 60_000);
    }
  },
);

it('asks nobody about what it sold after it took the till, though its clock was ahead when it did', async () => {
  startAnew(EVENING + 3 * HOUR);
  noteTakeOver(db, houseInstant());
  answer(EVENING);
  await vi.advanceTimersByTimeAsync(1000);
  rt.isOff = true;
  stack.emitReceipt({ ...receiptPaidHere(db, 'dinner'), jobAt: houseInstant() });
  await vi.advanceTimersByTimeAsync(1000);
  startAnew(EVENING + 10_000);
  rt.isOff = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([ledgerEntry(db, 'dinner')?.status, receiptStates.mock.calls]).toEqual(['completed', []]);
});

it('still tells when it tried a receipt that nobody is sure of, after a week off and with its clock set back', async () => {
  startAnew(EVENING);
  const jobAt = houseInstant();
  recordJob(db, { ...receiptOf('dinner'), jobAt });
  ledgerMarkNeedsCheck(db, 'dinner');
  startAnew(EVENING - 3 * DAY);
  answer(EVENING + 7 * DAY);
  await vi.advanceTimersByTimeAsync(1000);
  expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'needs_check', jobAt });
});

it('knows how old a sheet is that it took on by the device’s clock before it had the house’s', async () => {
  // Three hours slow, as it has been for long.
  vi.setSystemTime(EVENING - 3 * HOUR);
  answer(EVENING);
  const stamped = new Date().toISOString();
  const printed = { id: 'sold', kind: 'receipt', subjectId: 'sold', amountCents: 1, payload: '{}' } as const;
  recordJob(db, { ...printed, jobAt: stamped });
  recordJob(db, {
    ...receiptOf('sheet'),
    kind: 'order_ticket',
    payload: JSON.stringify(ticket('sheet')),
    jobAt: stamped,
  });
  db.run(`UPDATE print_ledger SET status = 'completed', completed_at = ?1, updated_at = ?1 WHERE id = 'sold'`, [
    stamped,
  ]);
  startAnew(EVENING - 3 * HOUR + 60_000);
  answer(EVENING + 60_000);
  await vi.advanceTimersByTimeAsync(1000);
  expect([sheets, ledgerEntry(db, 'sold')?.completedAt]).toEqual([1, new Date(EVENING).toISOString()]);
});

it('cooks nothing of yesterday when it starts, whether or not it knows the time yet', async () => {
  startAnew(EVENING - DAY);
  isPrinterOn = false;
  stack.printTicket(ticket('yesterday'));
  await vi.advanceTimersByTimeAsync(60_000);
  isPrinterOn = true;
  startAnew(EVENING);
  await vi.advanceTimersByTimeAsync(60_000);
  expect([sheets, ledgerEntry(db, 'yesterday')?.status]).toEqual([0, 'queued']);
  const till = { locationId: TILL.locationId, fiscalTrouble: null, isFiscalHub: true, heldUp: new Map() };
  expect(readUnsettledJobs(db, till)).toMatchObject([{ id: 'yesterday', answers: ['printSheet', 'dropSheet'] }]);
  answer(EVENING + 60_000);
  void stack.receipts.reconcile();
  await vi.advanceTimersByTimeAsync(1000);
  expect([sheets, ledgerEntry(db, 'yesterday')?.error]).toEqual([0, 'too_old']);
});
