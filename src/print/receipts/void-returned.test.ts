import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import type { LocalDb } from '../../store/local-db';
import { addOrder } from '../../store/orders/order-fixtures';
import { takePayment } from '../../store/payments/payment-fixtures';
import { queued } from '../../sync/outbox/queue/outbox-fixture';
import { readCommand, unsentCount } from '../../sync/outbox/queue/outbox-queries';
import { returnPayment } from '../../sync/send/questions/return-payment';
import { AT, newFiscalTill, receiptOf, setHub, TILL } from '../fiscal/fiscal-fixtures';
import { ledgerEntry, ledgerNotUploaded } from '../ledger/ledger-reads';
import { createPrintStack } from '../stack/print-stack';
import type { ReceiptServer } from '../stack/print-stack-deps';

let db: LocalDb;
let paper: string[];
const rt = { hasPaper: true };
beforeEach(() => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  db = newFiscalTill([{ id: 'rt' }]);
  paper = [];
});

function openTill() {
  const print = (what: string) => async () => {
    if (!rt.hasPaper) return { success: false, error: 'manca la carta', at: AT };
    paper.push(what);
    const numbers = { fiscalNumber: String(paper.length), zRepNumber: '12', fiscalDate: '05032026' };
    return { success: true, at: AT, ...numbers, printerSerialNumber: '99MEY012345' };
  };
  const adapter = {
    connect: async () => {},
    disconnect: async () => {},
    printReceipt: print('receipt'),
    printVoid: print('void'),
  };
  return createPrintStack(db, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    now: () => new Date(AT),
    createAdapter: () => adapter as unknown as FiscalAdapter,
    // It has never heard of the payment.
    server: {
      reprint: () => Promise.reject(new Error('receipt_not_requested')),
      discard: () => Promise.reject(new Error('receipt_not_requested')),
    } as Partial<ReceiptServer> as ReceiptServer,
  });
}

/** A payment that the cloud refused, and its question. */
function refusedPayment() {
  addOrder(db, 'order');
  takePayment(db, 'dinner');
  const variables = { idempotencyKey: 'dinner' };
  return readCommand(db, queued(db, 'order', { kind: 'recordPayment', variables, state: 'flagged' }))!;
}

it('voids a receipt that is out, and the cloud hears of neither', async () => {
  const question = refusedPayment();
  const till = openTill();
  till.emitReceipt(receiptOf('dinner'));
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner')!.status).toBe('completed'));
  expect(till.receipts.voidReturned('dinner', () => returnPayment(db, question))).toMatchObject({ ok: true });
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner_void')!.status).toBe('completed'));
  expect(paper).toEqual(['receipt', 'void']);
  expect([unsentCount(db), ledgerNotUploaded(db)]).toEqual([0, []]);
  till.stop();
});

it('voids it on the printer that issued it though another till is the hub by now, and however late', async () => {
  const question = refusedPayment();
  const till = openTill();
  till.emitReceipt(receiptOf('dinner'));
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner')!.status).toBe('completed'));
  setHub(db, 'bar');
  rt.hasPaper = false;
  expect(till.receipts.voidReturned('dinner', () => returnPayment(db, question))).toMatchObject({ ok: true });
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner_void')!.status).toBe('failed'));
  till.stop();

  rt.hasPaper = true;
  const nextDay = openTill();
  expect(await nextDay.receipts.printNow('dinner_void')).toMatchObject({ ok: true });
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner_void')!.status).toBe('completed'));
  expect(paper).toEqual(['receipt', 'void']);
  nextDay.stop();
});

it('lets go of a void that no printer makes any more, though the cloud can’t be asked', async () => {
  const question = refusedPayment();
  const till = openTill();
  till.emitReceipt(receiptOf('dinner'));
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner')!.status).toBe('completed'));
  rt.hasPaper = false;
  till.receipts.voidReturned('dinner', () => returnPayment(db, question));
  await vi.waitFor(() => expect(ledgerEntry(db, 'dinner_void')!.status).toBe('failed'));
  expect(await till.receipts.discard('dinner_void', null)).toMatchObject({ ok: true });
  expect([ledgerEntry(db, 'dinner_void')!.status, unsentCount(db)]).toEqual(['completed', 0]);
  rt.hasPaper = true;
  till.stop();
});

it('keeps back a receipt that has not come out yet', () => {
  const question = refusedPayment();
  const till = openTill();
  till.queue.pause();
  till.emitReceipt(receiptOf('dinner'));
  expect(till.receipts.voidReturned('dinner', () => returnPayment(db, question))).toMatchObject({ ok: true });
  expect(ledgerEntry(db, 'dinner')).toMatchObject({ status: 'completed', fiscalNumber: null });
  expect(ledgerEntry(db, 'dinner_void')).toBeNull();
  expect([paper, unsentCount(db)]).toEqual([[], 0]);
  till.stop();
});
