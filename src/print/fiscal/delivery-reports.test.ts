/*
 * Tests what goes into the outbox for the cloud after a document came out or failed. Each test
 * starts from a till of its own and looks at the queued commands, the ledger entry or the returned
 * outcome. Together they cover the content of a report, its place behind the payment, and the
 * cases in which none is queued.
 */
import { expect, it } from 'vitest';
import { recordLocalPayment } from '../../store/payments/local-payment';
import { recordPaymentCommand } from '../../sync/outbox/commands/order-commands';
import { enqueue } from '../../sync/outbox/queue/enqueue';
import { nextSendable } from '../../sync/outbox/queue/next-sendable';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import { ledgerMarkCompleted } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { recordJob } from '../ledger/record-job';
import { ledgerMarkUploaded } from '../ledger/upload-marks';
import { enqueuePrintFailureReport, enqueueReceiptUpload } from './delivery-reports';
import { AT, newFiscalTill, receiptOf, reportsOf, TILL } from './fiscal-fixtures';

/**
 * The space before the 7 is deliberate: the report is expected to carry the number trimmed.
 */
const NUMBERS = { fiscalNumber: ' 7', zRepNumber: '12', fiscalDate: '05032026', printerSerialNumber: '99MEY012345' };
const SHEET = { kind: 'order_ticket', subjectId: 'sheet' } as const;

function printed(numbers: typeof NUMBERS) {
  const db = newFiscalTill([]);
  recordJob(db, receiptOf('dinner'));
  ledgerMarkCompleted(db, 'dinner', numbers);
  // Reads the ledger entry at each call, so a second upload sees what was marked since the first.
  return { db, upload: () => enqueueReceiptUpload(db, ledgerEntry(db, 'dinner')!, TILL.locationId) };
}

it('reports the numbers of a printed receipt, until the cloud has them', () => {
  const { db, upload } = printed(NUMBERS);
  expect(upload()).toBe('enqueued');
  const { printerSerialNumber: printerSerial, ...numbers } = NUMBERS;
  // The keys after the spread win: `fiscalNumber` is expected as "7", not " 7".
  expect(JSON.parse(queuedInLane(db, 'dinner')[0]!.variables)).toEqual({
    ...numbers,
    paymentId: 'dinner',
    locationId: 'trattoria',
    kind: 'sale',
    fiscalNumber: '7',
    printerSerial,
  });
  ledgerMarkUploaded(db, 'receipt', 'dinner');
  expect(upload()).toBe('already_uploaded');
});

it('holds a report back while its payment is on its way', () => {
  const { db, upload } = printed(NUMBERS);
  const payment = { orderId: 'table', locationId: TILL.locationId, method: 'cash', emissionType: 'receipt' } as const;
  const taken = { amountCents: 1700, customerId: null, cardTxId: null, lines: null };
  recordLocalPayment(db, { id: 'dinner', ...payment, ...taken }, AT);
  const variables = { id: 'dinner', ...payment, mode: 'full', idempotencyKey: 'dinner' } as const;
  // The payment is queued before the report, and only the payment may be sendable while it is
  // still there.
  enqueue(db, recordPaymentCommand({ variables, occurredAt: AT }));
  upload();
  expect(nextSendable(db).map(({ kind }) => kind)).toEqual(['recordPayment']);
});

it('never reports a document without all four numbers, and says so', () => {
  // A serial number of a single space counts as missing. Nothing is queued, and the ledger entry
  // keeps the reason.
  const { db, upload } = printed({ ...NUMBERS, printerSerialNumber: ' ' });
  expect(upload()).toBe('numbers_missing');
  expect(reportsOf(db, 'dinner')).toEqual([]);
  expect(ledgerEntry(db, 'dinner')!.uploadError).toMatch(/tutti e quattro i numeri/);
});

it('reports no sheet', () => {
  const db = newFiscalTill([]);
  const report = { failure: 'refused', reason: 'no_printer', detail: null, printerId: null } as const;
  // The report itself is complete; it is the kind of the document, an order ticket, that makes the
  // answer false.
  expect(enqueuePrintFailureReport(db, SHEET, TILL.locationId, report, AT)).toBe(false);
  expect(reportsOf(db, 'sheet')).toEqual([]);
});
