/*
 * Takes two calls from the same regular through the till's page. The first rings on the house
 * phone and becomes a delivery order. The second rings on a waitress's phone and has to lead back
 * to that same order. The order of steps matters, since a phone is linked before it rings, and the
 * orders in the cloud show whether the taps took effect.
 */
import { expect } from 'vitest';
import { it } from './till-page';

const GIULIA = { number: '+39 347 123 4501' };

it('knows the regular who calls, and delivers to her for the fee of her street', async ({ openTill, world }) => {
  const { house, waitress } = world.phones;
  const till = await openTill();
  await till.start();
  await till.button('Apri il menu').click();
  await till.button('Chiamate').click();
  await till.button('Abbina telefono').click();
  await till.button('Scegli').click();
  await till.text('Telefono collegato').waitFor();

  house.ring(GIULIA);
  await till.text('Giulia Parodi').waitFor();
  await till.button('Attendi').click();
  house.answer();
  await till.button(`Chiamata in attesa da ${GIULIA.number}`).click();
  await till.button('Domicilio').click();
  await till.text('Consegna').waitFor();
  house.hangUp();

  // Reads the cloud afresh at each call, so it serves both the poll below and the count after the
  // second call.
  const delivered = () =>
    [...world.cloud.state.orders]
      .filter(({ channel }) => channel === 'delivery')
      .map(({ customerId, deliveryZoneId }) => ({ customerId, deliveryZoneId }));
  await expect.poll(delivered).toEqual([{ customerId: 'cliente-1', deliveryZoneId: 'porto-zona-1' }]);

  // She calls again about it, on the phone of a waitress.
  await till.button('Apri il menu').click();
  await till.button('Chiamate').click();
  await till.text('Risposta').waitFor();
  await till.button('Abbina telefono').click();
  await till.button('Cerca dispositivi').click();
  await till.button('Abbina').click();
  await till.text('Telefono di Sara').waitFor();
  await till.text('Telefono collegato').waitFor();
  waitress.ring(GIULIA);
  await till.text(/Domicilio · /).waitFor();
  await till.button('Apri').click();
  await till.text('Consegna').waitFor();
  waitress.hangUp();
  // Still one: a second delivery made from this call would count here.
  expect(delivered()).toHaveLength(1);
});
