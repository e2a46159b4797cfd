import { expect, it } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { openHouse } from '../../../dev/cloud/orders/service-fixtures';
import { ReceiptServerRefusal } from '../stack/print-stack-deps';
import { createReceiptServer } from './receipt-server';

const house = openHouse();
house.open('order');
house.add('order', 'trofie', 'trofie-al-pesto');
house.pay('order', 'p1');

const as = (userId: string) => createReceiptServer(executorAs(house.cloud, userId));
const offline = createReceiptServer({ execute: () => Promise.reject(new TypeError('Failed to fetch')) });
const document = { locationId: 'porto', paymentId: 'p1', kind: 'sale' } as const;
const till = { terminalId: 'porto-cassa-1' };

it('reads what the cloud knows', async () => {
  expect(await as('luca').receiptStates('porto', ['p1', 'nobody'])).toEqual([
    expect.objectContaining({ paymentId: 'p1', kind: 'sale', status: 'pending', fiscalNumber: null }),
  ]);
});

it.each([
  ['a receipt that nobody refused', () => as('marta').reprint({ ...document, ...till }), /non è stato rifiutato/, true],
  [
    'a receipt that may print yet',
    () => as('marta').discard({ ...document, reason: null }),
    /non si può scartare/,
    true,
  ],
  ['a waiter', () => as('luca').discard({ ...document, reason: 'no' }), /non ha il permesso/, true],
  ['no network', () => offline.discard({ ...document, reason: null }), /^Brimel non risponde/, false],
  ['no network', () => offline.reprint({ ...document, ...till }), /^serve la connessione/, false],
])('tells the operator about %s', async (_what, ask, words, isJudged) => {
  const error = await ask().catch((thrown: unknown) => thrown);
  expect(error).toHaveProperty('message', expect.stringMatching(words));
  expect(error instanceof ReceiptServerRefusal).toBe(isJudged);
});
