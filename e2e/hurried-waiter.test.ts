import { expect } from 'vitest';
import { it } from './till-page';

/** A finger needs some time, in which the next window opens. */
const HUMAN = { delay: 70 };

it('counts the double taps of a waiter in a hurry as one', async ({ openTill, world }) => {
  // On a phone the next button often comes up right under the finger.
  const till = await openTill(360, 740);
  const { orderLines, payments } = world.cloud.state;
  await till.start();
  await till.button('Vai al banco').click();
  await till.button(/^Polpo e patate/).click();

  await till.page
    .getByRole('button', { name: /Polpo e patate/ })
    .first()
    .click();
  await till.button('Quantità').click();
  await till.button('4').click();
  await till.button('Conferma').dblclick(HUMAN);
  await till.text('€ 56,00').waitFor();
  await expect(till.text('Invia ordine').isVisible()).resolves.toBe(false);

  await till.button('Manda in cucina').dblclick(HUMAN);
  await till.text('1 piatto nuovo per la cucina').waitFor();
  await till.button('Invia e stampa').dblclick(HUMAN);
  await expect.poll(() => [...orderLines].map(({ quantity, status }) => `${quantity} ${status}`)).toEqual(['4 fired']);

  await till.button('Contanti').dblclick(HUMAN);
  await expect.poll(() => [...payments].map(({ amountCents }) => amountCents)).toEqual([5600]);
});
