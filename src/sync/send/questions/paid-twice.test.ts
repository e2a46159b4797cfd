import { beforeEach, describe, expect, it, vi } from 'vitest';
import { CancelOrderDocument, CloseOrderDocument } from '../../../api/operations/orders/orders';
import { RecordPaymentDocument } from '../../../api/operations/payments/payments';
import { enqueue } from '../../outbox/queue/enqueue';
import { recordPrintedReceiptCommand } from '../../outbox/commands/fiscal-commands';
import { flaggedCommands, readCommand, unsentCount } from '../../outbox/queue/outbox-queries';
import { openEvening, type Evening } from '../refusals/evening-fixture';
import { keepPayment } from './keep-payment';
import { isPaymentReturned, returnPayment } from './return-payment';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

const reconcile = { occurredAt: '2026-03-01T20:00:00.000Z' };
const pay = (evening: Evening, cents: number) => evening.elsewhere(RecordPaymentDocument, evening.paidElsewhere(cents));

const ELSEWHERE: [what: string, rule: string, happens: (evening: Evening) => Promise<unknown>][] = [
  [
    'was paid and closed at another till',
    'order_not_open',
    async (evening) => {
      await pay(evening, 2150);
      await evening.elsewhere(CloseOrderDocument, { orderId: evening.orderId, reconcile });
    },
  ],
  [
    'was cancelled by a colleague',
    'order_not_open',
    (evening) => evening.elsewhere(CancelOrderDocument, { orderId: evening.orderId, reconcile }),
  ],
  ['was paid in part at another till', 'charged_amount_exceeds_residual', (evening) => pay(evening, 500)],
];

/** What the cloud has of the money that was taken here. */
const recordedHere = ({ state }: Evening, paidElsewhere: ReadonlySet<string>) =>
  [...state.payments].filter(({ id }) => !paidElsewhere.has(id)).map(({ amountCents }) => amountCents);

describe.each(ELSEWHERE)('money for a bill that %s', (_what, rule, happens) => {
  async function ask() {
    const evening = await openEvening();
    await happens(evening);
    const elsewhere = new Set([...evening.state.payments].map(({ id }) => id));
    const paidCents = evening.finish();
    await evening.drain();
    expect(evening.asked()).toEqual([`recordPayment ${rule}`]);
    const question = readCommand(evening.db, flaggedCommands(evening.db)[0]!.id)!;
    return { evening, elsewhere, paidCents, question };
  }

  it('is kept: the cloud has it once, on a bill that it pays', async () => {
    const { evening, elsewhere, paidCents, question } = await ask();
    keepPayment(evening.db, question, rule);
    await evening.drain();
    expect([evening.asked(), unsentCount(evening.db)]).toEqual([[], 0]);
    expect(recordedHere(evening, elsewhere)).toEqual([paidCents]);
    const paid = [...evening.state.payments].find(({ id }) => !elsewhere.has(id))!;
    expect(evening.serverOrder(paid.orderId)).toMatchObject({ status: 'closed' });
    const { totalCents, paidCents: allCents } = evening.serverOrder(paid.orderId)!;
    expect(allCents).toBe(totalCents);
  });

  it('is given back: the cloud never hears of it, nor of its receipt', async () => {
    const { evening, elsewhere, question } = await ask();
    const { db } = evening;
    const { idempotencyKey: paymentId } = JSON.parse(question.variables) as { idempotencyKey: string };
    const numbers = { fiscalNumber: '1', fiscalDate: '01032026', zRepNumber: '1', printerSerial: 'RT' };
    const receipt = { paymentId, locationId: 'porto', kind: 'sale', occurredAt: reconcile.occurredAt } as const;
    enqueue(db, recordPrintedReceiptCommand({ ...receipt, ...numbers }));
    db.transaction(() => returnPayment(db, question));
    await evening.drain();
    expect([evening.asked(), unsentCount(db), isPaymentReturned(db, paymentId)]).toEqual([[], 0, true]);
    expect(recordedHere(evening, elsewhere)).toEqual([]);
  });
});
