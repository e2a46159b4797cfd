/*
 * Plays one booking through on two tills that share a simulated cloud. The phone joins two tables,
 * the hall till seats the booked party there, orders and takes the money, and the phone separates
 * the tables again. The steps depend on each other, and a change made on one till is often awaited
 * on the other before the test goes on. Pictures are taken along the way if a folder is set for
 * them.
 */
import { expect } from 'vitest';
import { askAs } from '../dev/cloud/ask-as';
import { graphql } from '../src/api/graphql-executor';
import type { Party } from './evening/parties';
import { Waiter } from './evening/waiter';
import { it } from './till-page';
import type { TillPage } from './till-page';

const RequestReservation = graphql(`
  mutation ($input: RequestReservationInput!) {
    requestReservation(input: $input) {
      id
    }
  }
`);

/** Long enough to be no tap. */
const hold = (till: TillPage, table: string) => till.button(table).click({ delay: 700 });

const SHOTS = process.env.SHOTS;
/**
 * Without SHOTS this returns at once, pause included, so no step may count on the half second it
 * takes otherwise.
 */
const shoot = async (till: TillPage, name: string) =>
  SHOTS && (await till.page.waitForTimeout(500), await till.page.screenshot({ path: `${SHOTS}/${name}.png` }));

it('seats a booked party on joined tables, lets it pay in parts, and tells every device', async ({
  openTill,
  world,
}) => {
  const hall = await openTill();
  const phone = await openTill(390, 800);
  await Promise.all([hall.start(), phone.signIn('marta')]);
  await phone.chooseTill('Cassa bar');
  await hall.button('Vai alla sala').click();
  await phone.button('Vai alla sala').click();
  await shoot(phone, 'phone-floor');

  await hold(phone, '7');
  await shoot(phone, 'phone-card');
  await phone.button('Unisci').click();
  await phone.button('8').click();
  await shoot(phone, 'phone-join');
  await phone.button('Unisci').click();
  await hall.button('7+8').waitFor();

  // Seen before the new booking is made, so that the 6 further down can come from nothing but this
  // one.
  await hall.button('Prenotazioni 5').waitFor();
  const startsAt = new Date(Date.now() + 60_000).toISOString();
  const input = { locationId: 'porto', guestName: 'Beatrice Oneto', partySize: 4, startsAt };
  // Goes to the cloud directly, past both tills. A refusal would otherwise show up much later, as
  // a guest who isn't in the list.
  expect(askAs(world.cloud, 'marta')(RequestReservation, { input }).refusal).toBeUndefined();
  await phone.button('Prenotazioni').click();
  await phone.button(/Beatrice Oneto/).click();
  await shoot(phone, 'phone-reservations');
  await phone.button('Chiudi').click();

  await hall.button('Prenotazioni 6').click();
  await hall.button(/Beatrice Oneto/).click();
  await hall.button('Tavolo').click();
  await hall.button('7+8').click();
  await hall.button('Arrivato · apri 7+8').click();
  const waiter = new Waiter(hall);
  // The 4 comes from the party size of the booking; nobody types it at the till.
  await waiter.reads(4, 'Coperto');
  await waiter.order([{ dish: 'Margherita', count: 4, choice: null }]);
  await shoot(hall, 'register');
  await waiter.send();
  // Gives the phone up to 3 seconds to describe the joined table. Running out of time is
  // swallowed, so this is a pause for the picture and no check.
  await phone.page
    .getByRole('button', { name: '7+8' })
    .and(phone.page.locator('[aria-description]'))
    .waitFor({ timeout: 3000 })
    .catch(() => {});
  await shoot(phone, 'phone-occupied');
  await shoot(hall, 'hall-occupied');
  await hold(phone, '7+8');
  await shoot(phone, 'phone-joined-card');
  await phone.button('Chiudi').click();
  // Just what taking the money needs. The order is already sent, so there are no rounds, and 4
  // parts for 4 guests means that no part has to be tapped away.
  const party: Party = { table: '7+8', guests: 4, rounds: [], discount: null, parts: 4, first: null };
  await waiter.goTo('7+8');
  await waiter.takeMoney(party);

  // Taking the money has waited until the till was through, so the phone looks at a table that is
  // already paid.
  await hold(phone, '7+8');
  await phone.button('Separa i tavoli').click();
  await hall.button('7').waitFor();
  await shoot(hall, 'hall-end');
});
