import { beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { openHouse, type House } from '../../../dev/cloud/orders/service-fixtures';
import { GraphqlRequestError } from '../../api/graphql-executor';
import {
  PosDiscardReceiptDocument,
  RecordPrintedReceiptDocument,
  RecordReceiptPrintFailureDocument,
} from '../../api/operations/payments/receipts';
import { log } from '../../platform/log';
import { isVoidOver, readOrderReceipts } from './order-receipts';
import { voidReceipt } from './void-receipt';

let house: House;
beforeEach(() => {
  vi.spyOn(log, 'warn').mockReturnValue();
  house = openHouse();
  house.open('order');
  house.add('order', 'trofie', 'trofie-al-pesto', { quantity: 2 });
  house.pay('order', 'p1');
});

const numbers = { fiscalNumber: '12', fiscalDate: '06032026', zRepNumber: '480', printerSerial: '99MEX012345' };
const print = (kind: string) => house.done(RecordPrintedReceiptDocument, { paymentId: 'p1', kind, ...numbers });
const cloud = () => executorAs(house.cloud, 'marta');
const receipt = async () => (await readOrderReceipts(cloud(), 'porto', 'order'))[0];
const loseAnswer = () => {
  throw new GraphqlRequestError('no answer', { timedOut: true });
};

it('voids a receipt on the printer that issued it, once', async () => {
  expect(await receipt()).toMatchObject({ method: 'Contanti', number: null, voidRequested: false });
  expect(await voidReceipt(cloud(), 'porto', 'p1')).toBe('not_issued');
  print('sale');
  expect(await receipt()).toMatchObject({ number: '480-12', provider: 'physical_printer', voidedAt: null });

  for (const _ of 'ab') expect(await voidReceipt(cloud(), 'porto', 'p1')).toBe('requested');
  expect([...house.cloud.state.printJobs]).toMatchObject([
    { id: 'p1_void', terminalId: 'porto-cassa-1', message: { action: 'void_receipt', originalReceipt: numbers } },
  ]);
  expect(await receipt()).toMatchObject({ voidRequested: true, voidedAt: null });
  expect(await isVoidOver(cloud(), 'porto', 'p1')).toBe(false);
  print('void');
  expect(await isVoidOver(cloud(), 'porto', 'p1')).toBe(true);
  expect(await receipt()).toMatchObject({ voidedAt: expect.any(String) });
});

it('knows a void whose answer was lost, and doesn’t call the receipt valid when nobody can tell', async () => {
  print('sale');
  expect(await voidReceipt(executorAs(house.cloud, 'luca'), 'porto', 'p1')).toBe('refused');
  const lost = executorAs(house.cloud, 'marta', { PosVoidPhysicalReceipt: loseAnswer });
  expect(await voidReceipt(lost, 'porto', 'p1')).toBe('requested');
  const offline = executorAs(house.cloud, 'marta', {
    PosVoidPhysicalReceipt: loseAnswer,
    PosPaymentReceipts: loseAnswer,
  });
  expect(await voidReceipt(offline, 'porto', 'p1')).toBe('unanswered');
});

it('doesn’t call a receipt valid that another till has just voided', async () => {
  print('sale');
  await voidReceipt(cloud(), 'porto', 'p1');
  const refuse = () => {
    throw new GraphqlRequestError('already void', { serverAnswered: true });
  };
  const late = executorAs(house.cloud, 'marta', { PosVoidPhysicalReceipt: refuse });
  expect(await voidReceipt(late, 'porto', 'p1')).toBe('requested');
});

it('offers a receipt again whose void the hub has given up', async () => {
  print('sale');
  await voidReceipt(cloud(), 'porto', 'p1');
  const failure = { failure: 'refused', reason: 'no_printer', occurredAt: '2026-03-06T18:31:00.000Z' };
  house.done(RecordReceiptPrintFailureDocument, { paymentId: 'p1', kind: 'void', ...failure });
  house.done(PosDiscardReceiptDocument, { paymentId: 'p1', kind: 'void' });
  expect(await receipt()).toMatchObject({ voidRequested: false });
});
