import { expect } from 'vitest';
import { it } from '../till-page';

const ANDREA = { number: '+39 347 123 4504' };

it('knows the regular who calls, and delivers to him for the fee of his street', async ({ openTill, world }) => {
  const { house, waitress } = world.phones;
  const till = await openTill();
  await till.start();
  await till.button('Apri il menu').click();
  await till.button('Chiamate').click();
  await till.button('Abbina telefono').click();
  await till.button('Scegli').click();
  await till.text('Telefono collegato').waitFor();

  house.ring(ANDREA);
  await till.text('Andrea Bruzzone').waitFor();
  await till.button('Attendi').click();
  house.hangUp();
  await till.button(`Chiamata in attesa da ${ANDREA.number}`).waitFor({ state: 'detached' });
  house.ring(ANDREA);
  await till.button('Attendi').click();
  house.answer();
  await till.button(`Chiamata in attesa da ${ANDREA.number}`).click();
  await till.button('Domicilio').click();
  await till.text('Zona Foce e Albaro').waitFor();
  await till.page.getByLabel('Note per il corriere').fill('terzo piano');

  // Somebody else calls meanwhile, and wants nothing after all.
  house.hangUp();
  house.ring({ number: '+39 010 555 0199' });
  await till.button('Asporto').click();
  await till.button('Chiudi').click();
  house.hangUp();

  const ordered = () =>
    [...world.cloud.state.orders]
      .filter(({ channel }) => channel !== 'dine_in')
      .map(({ customerId, deliveryZoneId, deliveryNotes }) => ({ customerId, deliveryZoneId, deliveryNotes }));
  const his = { customerId: 'cliente-4', deliveryZoneId: 'porto-zona-2', deliveryNotes: 'terzo piano' };
  await expect.poll(ordered).toEqual([his]);

  // He calls again about it, on the phone of a waitress, and over a window that was opened since.
  await till.button('Indietro').click();
  await till.text('Risposta').waitFor();
  await till.button('Abbina telefono').click();
  await till.button('Cerca dispositivi').click();
  await till.button('Abbina').click();
  await till.text('Telefono di Sara').waitFor();
  await till.text('Telefono collegato').waitFor();
  await till.button(/^Stato della sincronizzazione/).click();
  waitress.ring(ANDREA);
  await till.button('Apri').click();
  await till.text('Consegna').waitFor();
  expect(ordered()).toEqual([his]);
});
