import { expect } from 'vitest';
import { paidOrdersOf } from '../../dev/cloud/demo/paid-orders';
import { DEMO_PASSWORD } from '../../dev/cloud/demo/staff';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

const HOLD = { delay: 800 };

it('looks up the orders of the evening, cancels one and reopens another', async ({ openTill, world }) => {
  const { orders, orderLines } = world.cloud.state;
  const past = paidOrdersOf('porto', Date.now());
  for (const order of past.orders) orders.put(order);
  for (const line of past.orderLines) orderLines.put(line);

  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  await waiter.goTo('4');
  await waiter.tap('2', 'Apri il tavolo');
  await waiter.order([{ dish: 'Tagliata di manzo', count: 1, choice: 'Media' }]);
  await waiter.tap('Contanti');
  await till.button('Al banco').waitFor();
  for (const table of ['5', '6']) {
    await waiter.tap(table, '2', 'Apri il tavolo', 'Indietro');
    await till.button('Al banco').waitFor();
  }

  // A finger that has just tapped needs a moment for the next place, or the tap counts as one half of two.
  await till.page.waitForTimeout(500);
  await waiter.tap('Apri il menu', 'Ordini');
  await till.text('2 di 2 ordini').waitFor();
  await till.button('Tavolo 6').click(HOLD);
  await till.text('Annullare questo ordine?').waitFor();
  await waiter.tap('Annulla l’ordine');
  await till.text('1 di 1 ordine').waitFor();
  await till.page.getByRole('tab', { name: /Annullati/ }).click();
  await till.button('Tavolo 6').waitFor();
  // The cloud archives only what it has heard of: this one and the one of yesterday.
  await expect.poll(() => orders.where('status', 'canceled')).toHaveLength(2);
  await waiter.tap('Archivia tutto');
  await till.text('1 ordine archiviato.').waitFor();

  await till.page.getByRole('tab', { name: 'Scartati' }).click();
  await till.page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
  await waiter.tap('Mostra');
  await till.text('2 di 2 ordini').waitFor();

  await till.page.getByRole('tab', { name: /Chiusi/ }).click();
  await waiter.tap('Tavolo 4');
  await till.text('Pagato con contanti').waitFor();
  await waiter.tap('Riapri come nuovo ordine');
  await waiter.reads(1, 'Tagliata di manzo');
  await till.text('Media').waitFor();
  await expect
    .poll(() => [...orders].filter(({ status, tableId }) => status === 'open' && tableId?.endsWith('-4')))
    .toHaveLength(1);
});
