/*
 * Checks the Italian sentences that tell a person about a flagged outbox command: what was done,
 * where, when, and why it was refused. A new till database is made before each test; the tests put
 * orders, payments or customers in it, queue a flagged command through the fixture, read it back
 * with flaggedCommands and hand it to flaggedText. Those rows have to be there before flaggedText
 * runs, because it looks them up at that moment. Clock times are masked as HH:MM or matched by a
 * pattern.
 */
import { beforeEach, expect, it } from 'vitest';
import { recordJob } from '../../print/ledger/record-job';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../store/local-db';
import { upsertLocalCustomerFields } from '../../store/customers/customers';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import type { WorkOrder } from '../../store/orders/work-order';
import { takePayment } from '../../store/payments/payment-fixtures';
import { replaceServerOrderPayments } from '../../store/payments/server-payments';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { setMakerReader } from '../../sync/outbox/queue/enqueue';
import { queued, type Queued } from '../../sync/outbox/queue/outbox-fixture';
import { flaggedCommands } from '../../sync/outbox/queue/outbox-queries';
import { flaggedText } from './flagged-text';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  // Orders point to this row by tableId, and its name is what makes "tavolo 4".
  const four = { id: 'four', name: '4', floorId: 'hall' } as never;
  replaceCatalog(db, 'table', 'trattoria', [{ id: 'four', payload: four }], '2026-03-01T12:00:00.000Z');
});

/**
 * Tells the first flagged command after seeding the order and then the command in its lane. The
 * command is spread last, so a test can override the time and the state. The g flag masks every
 * time, since a payment's reason can hold a second one.
 */
const textOf = (command: Queued, order: Partial<WorkOrder> = {}) => {
  addOrder(db, 'order', order);
  queued(db, 'order', { occurredAt: '2026-03-01T20:30:00.000Z', state: 'flagged', ...command });
  return flaggedText(db, flaggedCommands(db)[0]!).replace(/\d\d:\d\d/g, 'HH:MM');
};

const payment = { idempotencyKey: 'cash', orderId: 'order', method: 'cash', chargedAmountCents: 5200 };

// The rows walk down the fallbacks of placeText: table, customer name, display number, counter.
// The first order is closed as well, which must not hide its table.
it.each<[Partial<WorkOrder>, string]>([
  [{ tableId: 'four', status: 'closed' as never }, 'tavolo 4'],
  [{ customerName: 'Ada' }, 'Ada'],
  [{ displayNumber: '12' }, 'ordine #12'],
  [{}, 'ordine al banco'],
])('tells where and when it was done: %j', (order, place) => {
  const command: Queued = { kind: 'sendOrderCourse', rule: 'course_not_found' };
  expect(textOf(command, order)).toBe(`«vai con», ${place}, HH:MM: Quel «segue» non è più nell’ordine.`);
});

// With a payment taken at this till, the lane 'cash' leads through that payment to the order, and
// so to table 4. With just a print job of 5200 cents there is no payment to follow: the amount is
// told, the place is not.
it.each<[whose: string, happens: () => void, facts: string]>([
  ['its own', () => void takePayment(db, 'cash'), '€10,00, tavolo 4, HH:MM'],
  [
    'another till’s',
    () =>
      void recordJob(db, {
        id: 'cash',
        kind: 'receipt',
        subjectId: 'cash',
        amountCents: 5200,
        payload: '{}',
        jobAt: '',
      }),
    '€52,00, HH:MM',
  ],
])('says which receipt of %s has other numbers in the cloud', (_whose, happens, facts) => {
  happens();
  addOrder(db, 'order', { tableId: 'four' });
  queued(db, 'cash', { kind: 'recordPrintedReceipt', state: 'flagged', rule: 'receipt_fiscal_numbers_conflict' });
  expect(flaggedText(db, flaggedCommands(db)[0]!).replace(/\d\d:\d\d/, 'HH:MM')).toContain(
    `su Brimel, ${facts}: Su Brimel`,
  );
});

// The lane is the customer's id and no order has it, so the name comes from the customer store,
// found with the locationId inside the variables.
it('names the customer whose data were refused', () => {
  const variables = { id: 'ada', locationId: 'trattoria' };
  upsertLocalCustomerFields(db, { ...variables, origin: 'device', kind: 'fiscal', fields: { firstName: 'Ada' } });
  queued(db, 'ada', { kind: 'updateCustomer', variables, state: 'flagged', rule: 'customer_type_missing' });
  expect(flaggedText(db, flaggedCommands(db)[0]!)).toMatch(/^modifica di un cliente, Ada, \d\d:\d\d: /);
});

it('names the money, and who had paid before', () => {
  // Its key differs from that of the refused payment, so paymentReason counts it as other money on
  // the same bill. With the key 'cash' it would be left out, and the text would speak of a
  // colleague who closed the bill.
  const elsewhere = {
    id: 'p',
    idempotencyKey: 'other',
    amountCents: 2150,
    method: 'card',
    createdAt: '2026-03-01T20:00:00Z',
  };
  replaceServerOrderPayments(db, 'order', [elsewhere as never], '2026-03-01T21:00:00.000Z');
  expect(textOf({ kind: 'recordPayment', variables: payment, rule: 'order_not_open' }, { tableId: 'four' })).toBe(
    '€52,00 in contanti, tavolo 4, HH:MM: quel conto era già pagato altrove: €21,50 con carta alle HH:MM.',
  );
});

// The maker is luca in both rows; what changes is who is at work. Luca reads the rule's own text,
// marta the sentence about whoever did it.
it.each([
  ['by whoever is at work', 'luca', / Chi può farlo lo manda con «Ritenta»\.$/],
  ['by somebody else', 'marta', /: chi lo ha fatto non ne ha il permesso\. Se tu puoi, mandalo con «Ritenta»\.$/],
])('tells who may send what was done without the right %s, and which money waits', (_what, atWork, text) => {
  writeSetting(db, SETTING_KEYS.permissionsOf, atWork);
  setMakerReader(() => 'luca');
  const told = textOf({ kind: 'applyOrderDiscount', rule: 'permission_missing' }, { tableId: 'four' });
  // Queued after told was built, so the patterns above can end at «Ritenta». Told again, the same
  // flagged gesture has a payment behind it in the lane.
  queued(db, 'order', { kind: 'recordPayment', variables: payment });
  // The reader isn't part of the database that beforeEach renews, so it is put back before the
  // expectations, where a failure would skip it.
  setMakerReader(() => null);
  expect(told).toMatch(text);
  expect(flaggedText(db, flaggedCommands(db)[0]!)).toMatch(/ Dietro aspetta l’incasso di €52,00 in contanti\.$/);
});
