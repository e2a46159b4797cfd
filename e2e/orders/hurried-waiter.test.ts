import { expect } from 'vitest';
import { it } from '../till-page';

it('counts the double taps of a waiter in a hurry as one', async ({ openTill, world }) => {
  // On a phone the next button often comes up right under the finger, and under a window that closes lies the menu.
  const till = await openTill(360, 740);
  const doubleTap = async (name: string) => {
    await till.button(name).click();
    await till.page.waitForTimeout(80);
    await till.page.mouse.down();
    await till.page.mouse.up();
  };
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
  await doubleTap('Conferma');
  await till.text('€ 56,00').waitFor();
  await expect(till.text('Invia ordine').isVisible()).resolves.toBe(false);

  await till.page.getByRole('tab', { name: 'Categorie' }).click();
  await doubleTap('Manda in cucina');
  await till.text('1 piatto nuovo per la cucina').waitFor();
  await doubleTap('Annulla');
  await till.button('Manda in cucina').click();
  await doubleTap('Invia e stampa');
  await expect.poll(() => [...orderLines].map(({ quantity, status }) => `${quantity} ${status}`)).toEqual(['4 fired']);

  await till.page.getByRole('tab', { name: 'Tastierino' }).click();
  await doubleTap('Contanti');
  await expect.poll(() => [...payments].map(({ amountCents }) => amountCents)).toEqual([5600]);
});
