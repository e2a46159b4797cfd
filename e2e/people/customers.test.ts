import { expect } from 'vitest';
import { paidOrdersOf } from '../../dev/cloud/demo/paid-orders';
import type { World } from '../../dev/world';
import { it } from '../till-page';

/** The lawyers have had lunch here twice, and wait for one invoice. */
function serveLawyers({ cloud: { state } }: World): void {
  const past = paidOrdersOf('porto', Date.now());
  for (const order of past.orders) state.orders.put(order);
  for (const line of past.orderLines) state.orderLines.put(line);
  for (const payment of past.payments) state.payments.put(payment);
  for (const waiting of past.invoicesToFollow) state.invoicesToFollow.put(waiting);
}

it('finds a customer by a number, corrects them and invoices what they had', async ({ openTill, world }) => {
  serveLawyers(world);
  const till = await openTill();
  await till.start();
  await till.button('Apri il menu').click();
  await till.button('Clienti').click();
  const search = till.page.getByPlaceholder('Cerca nome, P. IVA o telefono');
  await till.text('3471234504').waitFor();
  await search.fill('347 1234504');
  await till.text('1 cliente trovato').waitFor();
  await till.text('Andrea Bruzzone').waitFor();

  await search.fill('legale');
  await till.text('Da fatturare € 84,00').waitFor();
  await till.button('Studio Legale Ghiglione').click();
  await till.button('Modifica').waitFor();
  await till.button(/^Emetti fattura/).waitFor();

  await till.button('Modifica').click();
  await till.page.getByLabel('Ragione sociale').fill('Studio Ghiglione');
  await till.button(/^Salva/).click();
  await till.text('Studio Ghiglione').waitFor();
  await till.button('Emetti fattura · 2 ordini').click();
  await till.button('Emetti fattura · 2 ordini · € 84,00').click();
  await till.button(/^Emetti fattura/).waitFor({ state: 'detached' });
  await till.text(/^1\/20/).waitFor();
  expect([...world.cloud.state.invoices].map(({ customerId }) => customerId)).toEqual(['cliente-13']);

  await till.button('Indietro').click();
  await till.text('Nessun cliente trovato.').waitFor();
  await search.fill('ghigl');
  await till.text('Studio Ghiglione').waitFor();
  await till.text('Da fatturare').waitFor({ state: 'detached' });
});

it('says why somebody who was just written down at the checkout gets no invoice yet', async ({ openTill }) => {
  const till = await openTill();
  await till.start();
  await till.button('Vai al banco').click();
  await till.button(/^Polpo e patate/).click();
  await till.button('Cassa').click();
  await till.button('Avanti').click();
  await till.button('Nuovo').click();
  await till.text('Privato').click();
  await till.page.getByRole('textbox', { name: 'Nome', exact: true }).fill('Ugo');
  await till.page.getByRole('textbox', { name: 'Cognome', exact: true }).fill('Neri');
  await till.button('Salva e scegli').click();
  await till.text(/^Ugo Neri: senza dati fiscali/).waitFor();
});

it('shows the guests what they are paying for, and that they have paid', async ({ openTill }) => {
  const till = await openTill();
  await till.start();
  await till.page.goto('/?display=1280');
  const guests = till.page.getByLabel('Schermo dei clienti');
  await guests.getByText('Porto Antico').waitFor();
  await till.button('Vai al banco').click();
  for (const _dish of [1, 2]) await till.button(/^Polpo e patate/).click();
  await till.button('Cassa').click();
  await guests.getByText('2×').waitFor();

  // On a screen this narrow the amount has no room at its full size.
  await guests.evaluate((frame) => Object.assign(frame.style, { width: '540px' }));
  await guests.getByText('2×').waitFor({ state: 'detached' });
  const rightOf = async (part: typeof guests) => {
    const { x, width } = (await part.boundingBox())!;
    return x + width;
  };
  await expect.poll(() => rightOf(guests.getByText('€28,00'))).toBeLessThan(await rightOf(guests));

  await till.button('Annulla').click();
  await guests.getByText('Da pagare').waitFor({ state: 'detached' });
  await till.button('Contanti').click();
  await guests.getByText('Pagato').waitFor();
  await till.button(/^Polpo e patate/).click();
  await guests.getByText('Pagato').waitFor({ state: 'detached' });
});
