import { beforeEach, describe, expect, it } from 'vitest';
import { PosVoidPhysicalReceiptDocument } from '../../../../src/api/operations/customers/documents';
import {
  AddFreeOrderItemDocument,
  ApplyOrderDiscountDocument,
  CloseOrderDocument,
} from '../../../../src/api/operations/orders/orders';
import {
  AttachReceiptDigitalCopyDocument,
  FiscalDaySummaryDocument,
  PosDiscardReceiptDocument,
  PosFiscalDayByMethodDocument,
  PosFiscalDayDocumentsDocument,
  PosReprintReceiptDocument,
  PosRerouteReceiptsToHubDocument,
  PosRtDocumentContentDocument,
  RecordFiscalDayCloseDocument,
  RecordPrintedReceiptDocument,
  RecordReceiptPrintFailureDocument,
  RecordReceiptSentToPrinterDocument,
  RequestUrgentReceiptDocument,
} from '../../../../src/api/operations/payments/receipts';
import { askAs } from '../../ask-as';
import { openHouse, type House } from '../service-fixtures';

let house: House;
beforeEach(() => {
  house = openHouse();
  house.open('order');
  house.add('order', 'trofie', 'trofie-al-pesto', { quantity: 2 });
});

const AT = { locationId: 'porto' };
const sale = { paymentId: 'p1', kind: 'sale' };
const numbers = { fiscalNumber: '12', fiscalDate: '06032026', zRepNumber: '480', printerSerial: '99MEX012345' };
const reported = (command: Parameters<House['refusalOf']>[0], given: object) =>
  house.refusalOf(command, { ...sale, ...given });

it.each([
  { taken: 'porto-cassa-1', printer: null, prints: 'porto-cassa-1' },
  { taken: 'porto-cassa-2', printer: null, prints: 'porto-cassa-1' },
  { taken: 'porto-cassa-2', printer: 'porto-cassa-2', prints: 'porto-cassa-2' },
])('money taken at $taken, the fiscal printer of $printer: $prints prints', ({ taken, printer, prints }) => {
  const { fiscalPrinters, printJobs } = house.cloud.state;
  fiscalPrinters.put({ ...fiscalPrinters.get('porto-rt')!, terminalId: printer });
  house.pay('order', 'p1', { terminalId: taken });
  expect(printJobs.get('p1')).toMatchObject({ terminalId: prints, message: { paymentTerminalId: taken } });
});

it('leaves the receipts of the electronic service to that service', () => {
  const { locations, printJobs, receipts } = house.cloud.state;
  locations.put({ ...locations.get('porto')!, receiptProvider: 'acube_smart_receipt' });
  house.pay('order', 'p1');
  expect(receipts.get('p1')).toMatchObject({ status: 'issued', terminalId: null });
  expect([...printJobs]).toEqual([]);
  expect(reported(RecordPrintedReceiptDocument, numbers)).toMatchObject({ rule: 'receipt_not_printed_in_location' });
});

it('writes on each receipt what its payment was for, to the cent and at every VAT rate', () => {
  const oil = { id: 'oil', name: 'Olio', unitPriceCents: 1600, vatRate: 2200, quantity: 1 };
  house.done(AddFreeOrderItemDocument, { ...oil, orderId: 'order' });
  house.done(ApplyOrderDiscountDocument, { id: 'sconto', orderId: 'order', amountCents: 1000 });
  house.pay('order', 'p1', { mode: 'custom', amountCents: 1001, customerId: 'cliente-1' });
  house.pay('order', 'p2', { method: 'card', lotteryCode: 'ABCD1234', customerId: 'cliente-1' });

  const documentOf = (id: string) => (house.cloud.state.printJobs.get(id)!.message as { document: object }).document;
  const part = { description: 'Pagamento parziale', quantity: 1 };
  expect(documentOf('p1')).toMatchObject({
    amountCents: 1001,
    customerFiscalId: { type: 'fiscalCode', value: 'PRDGLI84E52D969I' },
    lines: [
      { ...part, vatRate: 1000, grossCents: 601, taxableCents: 546, vatCents: 55 },
      { ...part, vatRate: 2200, grossCents: 400, taxableCents: 328, vatCents: 72 },
    ],
  });
  expect(documentOf('p2')).toMatchObject({
    amountCents: 1999,
    customerFiscalId: null,
    lotteryCode: 'ABCD1234',
    lines: [
      { description: 'Pagamento', vatRate: 1000, grossCents: 1199 },
      { description: 'Pagamento', vatRate: 2200, grossCents: 800 },
    ],
  });
});

it('believes a printed receipt once, with all its numbers', () => {
  expect(reported(RecordPrintedReceiptDocument, numbers)).toMatchObject({
    code: 'RECEIPT_PRINT_VALIDATION_ERROR',
    rule: 'receipt_not_requested',
  });
  house.pay('order', 'p1');
  const failure = { failure: 'uncertain', reason: 'no_answer_after_send', occurredAt: '2026-03-06T18:30:00.000Z' };
  house.done(RecordReceiptPrintFailureDocument, { ...sale, ...failure });
  expect(house.cloud.state.receipts.get('p1')).toMatchObject({ status: 'pending', printerFailure: 'uncertain' });
  house.done(RequestUrgentReceiptDocument, { paymentId: 'p1' });
  expect(house.cloud.state.printJobs.get('urgent:p1')).toMatchObject({ message: { type: 'receipt_urgent' } });

  const refusedWith = (given: object) => reported(RecordPrintedReceiptDocument, { ...numbers, ...given });
  expect(refusedWith({ zRepNumber: ' ' })).toMatchObject({ rule: 'receipt_fiscal_numbers_missing' });
  expect(refusedWith({})).toBeUndefined();
  expect(refusedWith({})).toBeUndefined();
  expect(refusedWith({ fiscalNumber: '13' })).toMatchObject({ rule: 'receipt_fiscal_numbers_conflict' });
});

describe('a receipt that its till hasn’t printed', () => {
  const at = '2026-03-06T18:30:00.000Z';
  const till = { terminalId: 'porto-cassa-2' };
  const fails = (failure: string) =>
    house.done(RecordReceiptPrintFailureDocument, { ...sale, failure, reason: 'printer_refused', occurredAt: at });
  const ruleOf = (refusal: unknown) => (refusal as { rule: string } | undefined)?.rule;
  const reprint = () => ruleOf(reported(PosReprintReceiptDocument, till));
  const discard = () => ruleOf(reported(PosDiscardReceiptDocument, {}));
  const reroute = () => house.done(PosRerouteReceiptsToHubDocument, { ...till, paymentIds: ['p1', 'nobody'] });

  beforeEach(() => {
    const { fiscalPrinters } = house.cloud.state;
    fiscalPrinters.put({ ...fiscalPrinters.get('porto-rt')!, id: 'own', terminalId: till.terminalId });
    house.pay('order', 'p1', till);
  });

  it('is printed again or given up only after a refusal', () => {
    expect([reprint(), discard()]).toEqual(['receipt_not_reprintable', 'receipt_not_discardable']);
    fails('uncertain');
    expect([reprint(), discard()]).toEqual([undefined, 'receipt_not_discardable']);
    fails('refused');
    house.done(RecordReceiptSentToPrinterDocument, { ...sale, printerId: 'own', occurredAt: at });
    expect(discard()).toBe('receipt_not_discardable');
    fails('refused');
    house.done(CloseOrderDocument, { orderId: 'order', reconcile: { occurredAt: at } });
    expect([discard(), discard(), reprint()]).toEqual([undefined, undefined, 'receipt_discarded']);
    expect(house.order('order')).toMatchObject({ status: 'open', paidCents: 0 });
  });

  it('is the hub’s once that has taken it, unless it may be on paper', () => {
    fails('uncertain');
    expect(reroute()).toEqual([]);
    fails('refused');
    expect([reroute(), reroute()]).toEqual([['p1'], ['p1']]);
    expect(house.cloud.state.printJobs.get('p1')).toMatchObject({ terminalId: 'porto-cassa-1' });
    fails('refused');
    expect(reprint()).toBe('receipt_not_reprintable');
    // The old hub has gone, and this till takes its place.
    const { locationHubs } = house.cloud.state;
    locationHubs.put({ ...locationHubs.get('porto')!, fiscalHubTerminalId: till.terminalId });
    expect(reprint()).toBeUndefined();
  });
});

it.each([
  ['digital_copy_source_invalid', {}],
  ['digital_copy_url_invalid', { url: 'file:///scontrino.pdf' }],
  ['digital_copy_content_type_invalid', { contentType: 'text/html', contentBase64: 'AAAA' }],
  ['digital_copy_encoding_invalid', { contentType: 'image/png', contentBase64: 'AAA' }],
  ['digital_copy_too_large', { contentType: 'image/png', contentBase64: 'AAAA'.repeat(350_000) }],
])('%s', (rule, copy) => {
  house.pay('order', 'p1');
  expect(reported(AttachReceiptDigitalCopyDocument, copy)).toMatchObject({ rule });
});

it('reads back a document by the link that the printer gave it', () => {
  house.pay('order', 'p1');
  house.done(RecordPrintedReceiptDocument, { ...sale, ...numbers });
  const url = 'https://ereceipt.test/99MEX012345/480/12';
  house.done(AttachReceiptDigitalCopyDocument, { ...sale, url });
  const contentAt = (link: string) =>
    askAs(house.cloud, 'marta')(PosRtDocumentContentDocument, { ...AT, url: link }).data!.rtDocumentContent;
  expect(contentAt(url)).toMatchObject({ zNumber: 480, number: 12, totalCents: 2400, items: [{ quantity: 2 }] });
  expect(contentAt(`${url}3`)).toBeNull();
});

it('counts what came in since the last closure', () => {
  const ask = askAs(house.cloud, 'marta');
  const day = () => ({
    ...ask(FiscalDaySummaryDocument, AT).data!.fiscalDaySummary,
    ...ask(PosFiscalDayByMethodDocument, AT).data!.fiscalDaySummary,
    ...ask(PosFiscalDayDocumentsDocument, AT).data!.fiscalDaySummary,
  });
  house.pay('order', 'p1', { mode: 'custom', amountCents: 1000 });
  house.done(RecordPrintedReceiptDocument, { ...sale, ...numbers });
  house.pay('order', 'p2', { method: 'card', emissionType: 'invoice', customerId: 'cliente-13' });
  expect(day()).toEqual({
    periodStartAt: '2026-03-05T23:00:00.000Z',
    periodStart: 'MIDNIGHT',
    lastClose: null,
    collectedCents: 2400,
    collectedByMethod: [
      { method: 'cash', collectedCents: 1000, count: 1 },
      { method: 'card', collectedCents: 1400, count: 1 },
    ],
    receiptsCount: 1,
    receiptsAmountCents: 1000,
    invoicesCount: 1,
    invoicesAmountCents: 1400,
  });

  ask(PosVoidPhysicalReceiptDocument, { ...AT, paymentId: 'p1' });
  house.done(RecordPrintedReceiptDocument, { ...sale, kind: 'void', ...numbers, fiscalNumber: '13' });
  expect(day()).toMatchObject({
    collectedCents: 1400,
    collectedByMethod: [{ method: 'card', collectedCents: 1400, count: 1 }],
    receiptsAmountCents: 0,
  });

  const closedAt = '2026-03-06T22:30:00.000Z';
  house.done(RecordFiscalDayCloseDocument, { id: 'z480', printerId: 'porto-rt', zNumber: '480', closedAt });
  expect(day()).toMatchObject({ periodStartAt: closedAt, periodStart: 'LAST_CLOSE', collectedCents: 0 });
});
