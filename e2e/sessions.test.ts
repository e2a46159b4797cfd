import { expect } from 'vitest';
import { updatePolicy } from '../dev/cloud/assets/update-policy';
import { startHandheld, Waiter } from './evening/waiter';
import { it, type TillPage } from './till-page';

it('gives a till to another device that asks for it, and tells the one that had it', async ({ openTill }) => {
  const hall = await openTill();
  const office = await openTill(360, 740);
  await Promise.all([hall.start(), office.signIn('marta')]);
  await office.confirm('Cassa sala', 'Ristorante');
  await office.text('Ora fa da hub su').waitFor();
  office.network = 'off';
  await office.button('Sposta l’hub qui').click();
  await office.text('Non riesco a prendere la cassa').waitFor();
  office.network = 'on';
  await office.restart();
  await office.confirm('Cassa sala', 'Ristorante');
  await office.button('Sposta l’hub qui').click();
  await office.button('Vai al banco').waitFor();

  hall.network = 'off';
  await hall.restart();
  await hall.button('Vai al banco').waitFor();
  hall.network = 'on';
  await hall.restart();
  await hall.text('Cassa presa da un altro dispositivo').waitFor();
  await hall.button('Scegli dove lavorare').click();
  await hall.text('Riprendi da dove eri').waitFor();
});

it('leads the handhelds of a till to the device that has taken it over', async ({ openTill }) => {
  const hall = await openTill();
  const office = await openTill(1280, 800, 'cassa-2');
  const handheld = await openTill(360, 740, 'palmare');
  await hall.start();
  await startHandheld(handheld);
  await office.signIn('marta');
  await office.confirm('Cassa sala', 'Ristorante');
  await office.button('Sposta l’hub qui').click();
  await hall.text('Cassa presa da un altro dispositivo').waitFor({ timeout: 60_000 });

  for (const device of [hall, office, handheld]) device.network = 'off';
  await new Waiter(handheld).seat({ table: '5', guests: 2, rounds: [], discount: null, parts: 1, first: null });
  await office.button('Vai alla sala').click();
  await new Waiter(office).seesTaken('5');
});

async function leaveFor(till: TillPage, location: string): Promise<void> {
  await till.button('Apri il menu').click();
  await till.text('Cambia cassa o sede').click();
  await till.button("Usa un'altra cassa o sede").click();
  await till.page.getByRole('button', { name: 'Cambia' }).first().click();
  await till.button(location).click();
}

it('moves a till to another location and back', async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  await till.button('Vai al banco').click();
  till.network = 'off';
  await till.button(/^Polpo e patate/).click();
  await till.text('€ 14,00').waitFor();
  await till.button(/^Avvisi: Senza rete/).click();
  await till.button(/^Senza rete/).click();
  await till.button('Riprova').click();
  await till.text(/^Catalogo non aggiornato/).waitFor();
  await till.restart();
  till.network = 'on';

  await leaveFor(till, 'Boccadasse');
  till.network = 'silent';
  await till.restart();
  await till.text('Cassa sala · Porto Antico').waitFor();
  till.network = 'on';
  await leaveFor(till, 'Boccadasse');
  await till.confirm('Ristorante');
  await till.text('Cassa · Boccadasse').waitFor();
  await till.restart();
  await till.text('Cassa · Boccadasse').waitFor();

  await leaveFor(till, 'Porto Antico');
  await till.chooseTill();
  await till.text('Cassa sala · Porto Antico').waitFor();
  expect([...world.cloud.state.orderLines].map(({ name }) => name)).toEqual(['Polpo e patate']);
});

it('keeps a till that is too old until its orders are sent', async ({ openTill, world }) => {
  const { cloud, faults } = world;
  const till = await openTill(360, 740);
  await till.start();
  await till.button('Vai al banco').click();
  cloud.state.files.put(updatePolicy({ currentVersionCode: 5, minRequiredVersionCode: 5 }));
  faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'cut' }] });
  await till.button(/^Polpo e patate/).click();
  await till.comeBack();
  await till.text('Senza rete: 2 operazioni in attesa').waitFor();
  await till.restart();
  await till.text('Senza rete: 2 operazioni in attesa').waitFor();

  faults.stop();
  // They may have left by themselves before anybody can press it.
  await till.button('Riprova ora').or(till.text('Operazioni inviate')).first().click();
  await till.text('Operazioni inviate').waitFor();
  expect(cloud.state.orderLines.size).toBe(1);
  const download = till.device.waitForEvent('request', (request) => request.url().endsWith('/till.apk'));
  await till.button('Aggiorna ora').click();
  await download;
});

it('restarts with new scripts when somebody says so, and after its orders', async ({ openTill, world }) => {
  const till = await openTill();
  const publish = (version: number) =>
    till.device.route('/', async (route) => {
      const page = await route.fetch();
      await route.fulfill({ response: page, body: (await page.text()).replaceAll('.js"', `.js?${version}"`) });
    });
  await till.start();
  await publish(2);
  await till.comeBack();
  await till.button('Aggiornamento pronto').waitFor();
  await till.restart();
  await till.button('Vai al banco').click();
  await till.comeBack();
  await expect(till.button('Aggiornamento pronto').isVisible()).resolves.toBe(false);

  await publish(3);
  till.network = 'off';
  await till.button(/^Polpo e patate/).click();
  await till.comeBack();
  await till.button('Aggiornamento pronto').click();
  await till.button('Riavvia ora').click();
  await till.text('Senza rete: 2 operazioni in attesa').waitFor();
  till.network = 'on';
  const restarted = till.page.waitForEvent('load');
  await till.button('Riprova ora').click();
  await restarted;
  await till.button('Vai al banco').waitFor();
  expect(world.cloud.state.orderLines.size).toBe(1);
});
