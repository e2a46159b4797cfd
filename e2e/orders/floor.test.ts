import { expect } from 'vitest';
import { askAs } from '../../dev/cloud/ask-as';
import { graphql } from '../../src/api/graphql-executor';
import { Waiter } from '../evening/waiter';
import { it, type TillPage } from '../till-page';

const RequestReservation = graphql(`
  mutation ($input: RequestReservationInput!) {
    requestReservation(input: $input) {
      id
    }
  }
`);

/** Too long for a tap. */
const hold = (till: TillPage, table: string) => till.button(table).click({ delay: 700 });

it('seats guests who booked at joined tables, and every device sees the room change', async ({ openTill, world }) => {
  const hall = await openTill();
  const phone = await openTill(390, 800);
  await Promise.all([hall.start(), phone.signIn('marta')]);
  await phone.chooseTill('Cassa bar');
  await hall.button('Vai alla sala').click();
  await phone.button('Vai alla sala').click();

  await hold(phone, '7');
  await phone.button('Unisci').click();
  await phone.button('8').click();
  await phone.button('Unisci').click();
  await hall.button('7+8').waitFor();

  await hall.button('Prenotazioni 5').waitFor();
  const booking = { guestName: 'Beatrice Oneto', partySize: 4, startsAt: new Date().toISOString() };
  const input = { locationId: 'porto', customerId: 'cliente-1', ...booking };
  expect(askAs(world.cloud, 'marta')(RequestReservation, { input }).refusal).toBeUndefined();
  await hall.button('Prenotazioni 6').click();
  await hall.button(/Beatrice Oneto/).click();
  await hall.button('Tavolo').click();

  await phone.button('1').click();
  await phone.button('Apri il tavolo').click();
  await hall.text('1 coperto · adesso').waitFor();
  await hall.button('1').click();
  await hall.text('1 è occupato: scegli un tavolo libero.').waitFor();
  await hall.button('7+8').click();
  await hall.button('Arrivato · apri 7+8').click();

  const waiter = new Waiter(hall);
  await waiter.reads(4, 'Coperto');
  await waiter.order([{ dish: 'Margherita', count: 4, choice: null }]);
  await waiter.send();
  const orders = () =>
    [...world.cloud.state.orders].map(({ people, customerId, status }) => ({ people, customerId, status }));
  await expect.poll(orders).toContainEqual({ people: 4, customerId: 'cliente-1', status: 'open' });

  await phone.button('Indietro').click();
  await hold(phone, '7+8');
  await phone.text('conto aperto · € 40,00').waitFor();
  await phone.button('Chiudi').click();
  await waiter.goTo('7+8');
  await waiter.takeMoney({ table: '7+8', guests: 4, rounds: [], discount: null, parts: 4, first: null });
  await expect.poll(orders).toContainEqual({ people: 4, customerId: 'cliente-1', status: 'closed' });

  await hold(phone, '7+8');
  await phone.text('libero').waitFor();
  await phone.button('Separa i tavoli').click();
  await hall.button('8').waitFor();
});
