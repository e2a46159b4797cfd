import { expect, it } from 'vitest';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import { ledgerMarkCompleted } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { recordJob } from '../ledger/record-job';
import { ledgerMarkUploaded } from '../ledger/upload-marks';
import { enqueuePrintFailureReport, enqueueReceiptUpload } from './delivery-reports';
import { AT, newFiscalTill, receiptOf, reportsOf, TILL } from './fiscal-fixtures';

const NUMBERS = { fiscalNumber: ' 7', zRepNumber: '12', fiscalDate: '05032026', printerSerialNumber: '99MEY012345' };
const SHEET = { kind: 'order_ticket', subjectId: 'sheet' } as const;

function printed(numbers: typeof NUMBERS) {
  const db = newFiscalTill([]);
  recordJob(db, receiptOf('dinner'));
  ledgerMarkCompleted(db, 'dinner', numbers);
  return { db, upload: () => enqueueReceiptUpload(db, ledgerEntry(db, 'dinner')!, TILL.locationId) };
}

it('reports the numbers of a printed receipt, until the cloud has them', () => {
  const { db, upload } = printed(NUMBERS);
  expect(upload()).toBe('enqueued');
  const { printerSerialNumber: printerSerial, ...numbers } = NUMBERS;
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

it('never reports a document without all four numbers, and says so', () => {
  const { db, upload } = printed({ ...NUMBERS, printerSerialNumber: ' ' });
  expect(upload()).toBe('numbers_missing');
  expect(reportsOf(db, 'dinner')).toEqual([]);
  expect(ledgerEntry(db, 'dinner')!.uploadError).toMatch(/tutti e quattro i numeri/);
});

it('reports no sheet', () => {
  const db = newFiscalTill([]);
  const report = { failure: 'refused', reason: 'no_printer', detail: null, printerId: null } as const;
  expect(enqueuePrintFailureReport(db, SHEET, TILL.locationId, report, AT)).toBe(false);
  expect(reportsOf(db, 'sheet')).toEqual([]);
});
