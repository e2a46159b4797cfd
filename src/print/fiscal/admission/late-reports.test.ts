/*
 * Checks how long a receipt is held back when another till or device may have printed it and the
 * cloud hasn't heard yet. `take` hands over a receipt paid at a given till, and `stateAfter` moves
 * the fake clock and gives the number of papers printed so far with the status of the row.
 * Successive calls add up, since each goes on from where the last one stopped. `inCloud` is read
 * at each request, so a test can change the cloud's answer midway. The last block looks from the
 * other side, at a payment whose receipt is left to another till and may be asked for.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ServerReceipt } from '../../../api/operations/payments/receipts';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { takePayment } from '../../../store/payments/payment-fixtures';
import { noteFormerHub } from '../../../store/settings/former-hubs';
import {
  clearReceiptsTakenOver,
  noteTakeOver,
  writeSessionChoice,
  writeTerminalClaimLost,
} from '../../../store/settings/session-choice';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { recordJob } from '../../ledger/record-job';
import type { HubEntry } from '../../stack/hub-entry';
import { createPrintStack, type PrintStack } from '../../stack/print-stack';
import type { ReceiptServer } from '../../stack/print-stack-deps';
import { createPaperRt } from '../../closure/closure-fixtures';
import { AT, newFiscalTill, receiptOf, setHub, setPrinters, TILL } from '../fiscal-fixtures';
import { askForReceiptLeftToHub } from './late-reports';

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

let db: LocalDb;
let rt: ReturnType<typeof createPaperRt>;
let stack: PrintStack;
/** Null while the cloud doesn't answer. */
let inCloud: Partial<ServerReceipt> | null;

beforeEach(() => {
  // Comes first because the notes below are stamped with the current time. The stack is given no
  // clock, so it follows the faked one.
  vi.useFakeTimers({ now: new Date(AT) });
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  db = newFiscalTill([{ id: 'rt' }]);
  // Two places a late report could come from, both dated at the start: 'bar' was the hub until
  // now, and another device had this till until now.
  noteFormerHub(db, TILL.locationId, 'bar');
  noteTakeOver(db, new Date().toISOString());
  // They were looked for.
  clearReceiptsTakenOver(db);
  rt = createPaperRt();
  inCloud = { status: 'pending' };
  // Rejects while `inCloud` is null, which is a line that is down and not a cloud that knows
  // nothing.
  const receiptStates = async (_location: string, [paymentId]: readonly string[]) =>
    inCloud ? [{ paymentId, kind: 'sale', ...inCloud }] : Promise.reject(new Error('no line'));
  stack = createPrintStack(db, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    createAdapter: rt.adapter,
    server: { receiptStates } as Partial<ReceiptServer> as ReceiptServer,
  });
});
afterEach(() => {
  // Stopped while the fake clock is still installed, since the stack's timers belong to it.
  stack.stop();
  vi.useRealTimers();
});

/** The cloud hands this till the receipt of a payment taken at that one. */
function take(paymentTerminalId: string, method = 'card', jobAt = new Date().toISOString()): HubEntry {
  const receipt = receiptOf('dinner', { method });
  const entry = { ...receipt, jobAt, payload: JSON.stringify({ ...JSON.parse(receipt.payload), paymentTerminalId }) };
  recordJob(db, entry);
  // Not awaited: what it waits for moves only when `stateAfter` advances the clock.
  void stack.queue.enqueue(entry);
  return entry;
}
async function stateAfter(ms: number): Promise<[printed: number, status?: string]> {
  // The async variant also lets promises settle between timers, which the requests to the cloud
  // need.
  await vi.advanceTimersByTimeAsync(ms);
  return [rt.documents.length, ledgerEntry(db, 'dinner')?.status];
}

it('prints at once what was paid at any till that was not the hub', async () => {
  // 'cucina' was never noted as a hub, so no report of a printed receipt can be on its way from
  // there.
  take('cucina');
  expect(await stateAfter(10)).toEqual([1, 'completed']);
});

it.each([
  ['this till, for days after another device had it', TILL.terminalId, 13, [0, 'queued']],
  ['this till, which no other device has had for long', TILL.terminalId, 15, [1, 'completed']],
  ['a till that was the hub long ago', 'bar', 15, [1, 'completed']],
])('waits with what the cloud records as paid at %s: %s, %i days', async (_what, payer, days, ends) => {
  // The former hub and the take-over stay dated at the start. After 13 days they still count and
  // after 15 they don't, so the limit lies in between.
  vi.setSystemTime(Date.now() + days * DAY_MS);
  take(payer);
  expect(await stateAfter(10)).toEqual(ends);
});

it('waits for no report of its own, also when it was the hub before', async () => {
  noteFormerHub(db, TILL.locationId, TILL.terminalId);
  // Puts the payment in this till's own store. Without it, the same payer is held back, as the
  // first case above shows.
  takePayment(db, 'dinner');
  take(TILL.terminalId);
  expect(await stateAfter(10)).toEqual([1, 'completed']);
});

it('prints at once what was paid with a gift card, for which no device took money', async () => {
  take(TILL.terminalId, 'giftCard');
  expect(await stateAfter(10)).toEqual([1, 'completed']);
});

it.each<[what: string, payer: string, known: Partial<ServerReceipt>, ends: [number, string]]>([
  ['the old hub has printed', 'bar', { status: 'issued', fiscalNumber: '9', zRepNumber: '3' }, [0, 'completed']],
  [
    'the device before it has printed',
    TILL.terminalId,
    { status: 'issued', fiscalNumber: '9', zRepNumber: '3' },
    [0, 'completed'],
  ],
  ['the old hub may have printed', 'bar', { status: 'pending', printerFailure: 'uncertain' }, [0, 'failed']],
])('waits half a minute for the report, then asks about what %s', async (_what, payer, known, ends) => {
  inCloud = known;
  take(payer);
  expect(await stateAfter(29_000)).toEqual([0, 'queued']);
  // 31 seconds in all. No paper comes out in any case: an issued receipt is closed, an uncertain
  // one is left as failed.
  expect(await stateAfter(2000)).toEqual(ends);
});

it('prints after midnight what was paid right before it', async () => {
  vi.setSystemTime('2026-03-05T23:59:30+01:00');
  take('bar');
  // It is 00:02:30 on the next day by then. The receipt is only three minutes old, so the change
  // of day doesn't count against it.
  expect(await stateAfter(3 * MINUTE_MS)).toEqual([1, 'completed']);
});

it('waits for the report of a till that is still the hub here, while the cloud has made this one the hub', async () => {
  // The till has a printer of its own while its records still name 'veranda' as the hub, so the
  // payer is a current hub and not a former one.
  setHub(db, 'veranda');
  setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }]);
  inCloud = { status: 'issued', fiscalNumber: '9', zRepNumber: '3' };
  take('veranda');
  expect(await stateAfter(MINUTE_MS)).toEqual([0, 'completed']);
});

it.each<[what: string, known: Partial<ServerReceipt>, ends: [number, string]]>([
  ['may have printed', { status: 'pending', printerFailure: 'uncertain' }, [0, 'failed']],
  ['never took', { status: 'pending' }, [1, 'completed']],
])(
  'asks at once about what was paid at any till before it became the hub, and the old one %s',
  async (_what, known, ends) => {
    // Stamped a minute before the hub is noted as moved. That alone puts the receipt in the old
    // hub's time, although this till took the payment itself.
    const paidAt = new Date().toISOString();
    vi.setSystemTime(Date.now() + MINUTE_MS);
    noteFormerHub(db, TILL.locationId, 'bar');
    takePayment(db, 'dinner');
    // With the cloud silent, a receipt that is still queued after 10 ms shows that it wasn't
    // simply printed.
    inCloud = null;
    take(TILL.terminalId, 'card', paidAt);
    expect(await stateAfter(10)).toEqual([0, 'queued']);
    inCloud = known;
    // The question is repeated within half a minute, and this time it gets the answer set above.
    expect(await stateAfter(MINUTE_MS / 2)).toEqual(ends);
  },
);

it('asks about nothing because the hub moved while the clock of this till was days ahead', async () => {
  // The move is noted ten days ahead and the clock then set back, so any payment made now looks
  // older than the move. With the cloud silent, a question would leave the receipt queued.
  vi.setSystemTime(Date.now() + 10 * DAY_MS);
  noteFormerHub(db, TILL.locationId, 'bar');
  vi.setSystemTime(AT);
  inCloud = null;
  take('cucina');
  expect(await stateAfter(10)).toEqual([1, 'completed']);
});

it('asks until the cloud knows, and prints when a report would have come on the worst of lines', async () => {
  inCloud = null;
  take('bar');
  expect(await stateAfter(MINUTE_MS)).toEqual([0, 'queued']);
  inCloud = { status: 'pending' };
  // 90 seconds in, the cloud wants the receipt but it still waits, since a report could yet
  // arrive. It is printed by 150 seconds.
  expect(await stateAfter(MINUTE_MS / 2)).toEqual([0, 'queued']);
  expect(await stateAfter(MINUTE_MS)).toEqual([1, 'completed']);
});

it('prints at once what the old hub asks for, and that alone', async () => {
  const { id, jobAt } = take('bar');
  // Borrows the payload of the other receipt, so it names 'bar' as the payer too and waits for the
  // same reason.
  const earlier = { ...receiptOf('earlier'), payload: ledgerEntry(db, id)!.payload };
  recordJob(db, earlier);
  void stack.queue.enqueue(earlier);
  expect(await stateAfter(1000)).toEqual([0, 'queued']);
  stack.queue.expedite(id, jobAt);
  // One paper, not two: expediting one receipt doesn't release the other.
  expect(await stateAfter(10)).toEqual([1, 'completed']);
  // It was paid before, and reached the cloud later.
  inCloud = { status: 'issued', fiscalNumber: '9', zRepNumber: '3' };
  // The count stays at one, so 'earlier' was closed with the cloud's numbers and not printed. The
  // status here is that of 'dinner', hence the separate look below.
  expect(await stateAfter(MINUTE_MS)).toEqual([1, 'completed']);
  expect(ledgerEntry(db, 'earlier')?.status).toBe('completed');
});

describe('a payment that another till is to print', () => {
  // Asking means a command in the outbox, so its kinds show whether and how often the receipt was
  // asked for.
  const asks = () => db.all<{ kind: string }>('SELECT kind FROM outbox_command').map(({ kind }) => kind);
  const paidAt = (terminalId: string) =>
    askForReceiptLeftToHub(
      db,
      JSON.stringify({ id: 'dinner', locationId: TILL.locationId, terminalId, emissionType: 'receipt' }),
    );
  // Tells the device which till it is now. In the last case the payment names 'veranda' instead, a
  // till it no longer is.
  beforeEach(() => writeSessionChoice(db, { ...TILL, menuId: 'menu' }));

  it.each<[what: string, asked: boolean, payer: string, prepare?: () => void]>([
    ['an ordinary till', false, TILL.terminalId],
    ['the old hub', true, TILL.terminalId, () => noteFormerHub(db, TILL.locationId, TILL.terminalId)],
    ['a till that another device has taken', true, TILL.terminalId, () => writeTerminalClaimLost(db, true)],
    ['the till that this device was before', true, 'veranda'],
  ])('taken at %s is asked for: %s', (_what, asked, payer, prepare) => {
    prepare?.();
    paidAt(payer);
    // The exact list also rules out a second request for the same payment.
    expect(asks()).toEqual(asked ? ['requestUrgentReceipt'] : []);
  });
});
