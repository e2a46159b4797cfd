import { createDice } from '../dev/soak/dice';
import { PARTIES } from './evening/parties';
import type { Party } from './evening/parties';
import { Waiter } from './evening/waiter';
import { it } from './till-page';

const SEED = Number(process.env.EVENING ?? 1);

/** Everybody is served in turn, but no table waits for another to finish. */
function visitsOf(party: Party, luck: () => number) {
  const times = [...party.rounds, 'bill'].map(luck).sort((a, b) => a - b);
  return times.map((at, round) => ({ at, party, round }));
}

it('serves an evening', async ({ openTill, world }) => {
  const till = await openTill();
  till.page.setDefaultTimeout(10_000);
  await till.start();
  const waiter = new Waiter(till);
  const dice = createDice(SEED);
  const t0 = Date.now();
  const visits = PARTIES.flatMap((party) => visitsOf(party, () => dice.between(0, 1000))).sort((a, b) => a.at - b.at);
  for (const { party, round } of visits) {
    console.log(Date.now() - t0, party.table, round);
    try {
      if (round < party.rounds.length) await waiter.serve(party, round);
      else await waiter.bill(party);
    } catch (error) {
      await till.page.screenshot({ path: '/tmp/ev/evening.png' });
      throw error;
    }
  }
  console.log([...world.cloud.state.payments].map(({ amountCents }) => amountCents));
});
