import { expect } from 'vitest';
import { it } from '../till-page';

it('leaves what the cloud refuses for good to a person, who finds it in the app bar', async ({ openTill, world }) => {
  const till = await openTill(360, 740);
  await till.start();
  await till.button('Vai al banco').click();
  const served = () => [...world.cloud.state.orderLines].map(({ name }) => name);
  const isRefused = async (dish: string) => {
    world.faults.next({ kind: 'refused', code: 'ORDERS_VALIDATION_ERROR', rule: 'invalid_quantity' }, 'AddOrderItem');
    await till.button(new RegExp(`^${dish}`)).click();
    await till.button(/^Stato della sincronizzazione: 1 gesto fermo/).click();
  };

  await isRefused('Polpo e patate');
  await till.button('Ritenta').click();
  await till.text('Tutto sincronizzato').waitFor();
  expect(served()).toEqual(['Polpo e patate']);
  await till.button('Chiudi').click();

  await isRefused('Insalata di mare');
  await till.button('Scarta').click();
  await till.text('Scartare questo gesto?').waitFor();
  await till.button('Scarta').click();
  await till.text('Tutto sincronizzato').waitFor();
  await till.button('Chiudi').click();
  await till.button(/^Cappon magro/).click();
  await expect.poll(served).toEqual(['Polpo e patate', 'Cappon magro']);
});
