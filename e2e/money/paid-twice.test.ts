import { expect } from 'vitest';
import { askAs } from '../../dev/cloud/ask-as';
import { CloseOrderDocument } from '../../src/api/operations/orders/orders';
import { RecordPaymentDocument } from '../../src/api/operations/payments/payments';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

const PATIENCE = { timeout: 60_000 };

it(
  'asks what becomes of the money when a colleague had cashed the bill, and each answer settles it',
  { timeout: 240_000 },
  async ({ openTill, world }) => {
    const { memory } = world.devices.fiscalPrinters.get('porto-rt')!;
    const { orders, orderLines, payments } = world.cloud.state;
    const ask = askAs(world.cloud, 'marta');
    const till = await openTill();
    await till.start();
    const waiter = new Waiter(till);

    async function payTwice(table: string): Promise<void> {
      await waiter.goTo(table);
      await waiter.tap('2', 'Apri il tavolo');
      await waiter.order([{ dish: 'Polpo e patate', count: 1, choice: '' }]);
      const orderId = () => [...orders].at(-1)!.id;
      await expect.poll(() => orderLines.where('orderId', orderId()).length, PATIENCE).toBe(2);
      till.network = 'off';
      const of = { orderId: orderId(), locationId: 'porto' };
      const key = `colleague-${table}`;
      const cash = { method: 'cash', emissionType: 'receipt', mode: 'full', id: key, idempotencyKey: key };
      ask(RecordPaymentDocument, { input: { ...of, ...cash } } as never);
      ask(CloseOrderDocument, { input: { ...of, reconcile: { occurredAt: new Date().toISOString() } } } as never);
      await waiter.tap('Contanti');
      await waiter.isDone();
      till.network = 'on';
      await till.button(/^Stato della sincronizzazione: 1 gesto fermo/).click(PATIENCE);
      await till.text(/in contanti, tavolo .*: quel conto era già pagato altrove: €/).waitFor();
    }
    /** Those of the colleague come out here as well. */
    const voided = () => memory.documents.filter(({ kind }) => kind === 'void').length;
    const isSettled = () => till.text('Tutto sincronizzato').waitFor(PATIENCE);

    await payTwice('1');
    await till.page.waitForTimeout(1000);
    await waiter.tap('Tieni i soldi');
    await isSettled();
    await expect.poll(() => payments.size, PATIENCE).toBe(2);
    await waiter.tap('Chiudi');

    await payTwice('2');
    await till.page.waitForTimeout(1000);
    await waiter.tap('Rendi i soldi');
    await till.text(/^Rendi €/).waitFor();
    await till.page.waitForTimeout(1000);
    await waiter.tap('Rendi i soldi');
    await isSettled();
    await expect.poll(voided, PATIENCE).toBe(1);
    expect([payments.size, [...orders].filter(({ status }) => status === 'open')]).toEqual([3, []]);
  },
);
