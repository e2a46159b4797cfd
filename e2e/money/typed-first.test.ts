import { expect } from 'vitest';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

it('takes no money past a number that was typed and not confirmed', async ({ openTill, world }) => {
  const till = await openTill();
  const waiter = new Waiter(till);
  await till.start();
  await till.button('Vai al banco').click();
  const { payments } = world.cloud.state;
  const paid = () => [...payments].map(({ amountCents }) => amountCents);
  const dish = /^Polpo e patate ?€/;

  await waiter.tap(dish, 'Contanti');
  await expect.poll(paid).toHaveLength(1);
  const [priceCents] = paid();

  await waiter.tap(dish, 'Sconto %', '1', '0', 'Contanti');
  await till.text('«% 10» non è ancora confermato: confermalo, oppure cancellalo.').waitFor();
  await waiter.tap('Ho capito', 'Conferma', 'Contanti');
  await expect.poll(paid).toEqual([priceCents, priceCents! * 0.9]);

  await waiter.tap(dish, 'Prezzo', '5', '00', 'Carta');
  await till.text(/^«€ 5,00» .* in «Cassa»/).waitFor();
  await waiter.tap('Ho capito', 'Cassa', 'Cifra');
  await till.page.getByLabel('Cifra (€)').fill('5,00');
  await waiter.tap('Avanti', /^(Totale|Da incassare) /);
  await expect.poll(paid).toHaveLength(3);
  // The rest is taken at once: the sum has served.
  await waiter.tap('Contanti');
  await expect.poll(paid).toEqual([priceCents, priceCents! * 0.9, 500, priceCents! - 500]);
});
