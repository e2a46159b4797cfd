import { expect } from 'vitest';
import type { World } from '../../dev/world';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

/** What the guests of each bill have ordered. */
function billsOf({ cloud }: World): string[] {
  const { orders, orderLines } = cloud.state;
  const isDish = ({ type, status }: { type: string; status: string }) => type === 'standard' && status !== 'deleted';
  return orders.where('status', 'open').flatMap(({ id }) => {
    const dishes = orderLines.where('orderId', id).filter(isDish);
    return dishes.length > 0 ? [dishes.map(({ quantity, name }) => `${quantity} ${name}`).join(', ')] : [];
  });
}

it('gives each guest at the counter a bill of their own', async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  await waiter.tap('Vai alla sala', 'Al banco', '+ Nuovo al banco', /^Polpo e patate/);
  await waiter.tap('Indietro', 'Al banco', '+ Nuovo al banco', /^Cappon magro/);
  await expect.poll(() => billsOf(world).sort()).toEqual(['1 Cappon magro', '1 Polpo e patate']);

  // The last one sits down, and the next one comes.
  await waiter.tap(/^Banco/, 'Cambia tavolo', '7', '2', 'Apri il tavolo');
  await waiter.reads(2, 'Coperto');
  await waiter.tap('Indietro', 'Al banco', '+ Nuovo al banco', /^Vitello tonnato/);
  await expect.poll(() => billsOf(world).sort()).toEqual(['1 Cappon magro', '1 Polpo e patate', '1 Vitello tonnato']);
});

it('changes the line that was tapped last alone, and says what a call has cut short', async ({ openTill, world }) => {
  const { house } = world.phones;
  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  await waiter.tap('Apri il menu', 'Chiamate', 'Abbina telefono', 'Scegli');
  await till.text('Telefono collegato').waitFor();

  await waiter.tap('Apri il menu', 'Banco', /^Polpo e patate/, /^1 ?Polpo e patate/, 'Un pezzo in più');
  await waiter.tap(/^Cappon magro/, /^Vitello tonnato/, /^1 ?Vitello tonnato/, 'Cancella le righe scelte');
  await expect.poll(() => billsOf(world)).toEqual(['2 Polpo e patate, 1 Cappon magro']);

  const loss = till.text(/^Quello che stavi scrivendo/);
  await waiter.tap('Nota');
  house.ring({ number: '+39 010 555 0199' });
  await waiter.tap('Asporto', 'Chiudi');
  expect(await loss.isVisible()).toBe(false);
  house.hangUp();
  await waiter.tap('Secondi', /^Tagliata di manzo/, /^Media/);
  house.ring({ number: '+39 010 555 0200' });
  await waiter.tap('Asporto', 'Chiudi');
  await loss.waitFor();
});
