import { expect } from 'vitest';
import { it } from '../till-page';
import { Technician } from './technician';

const ASSEMBLY = { title: 'Montare la macchina del caffè e provarla.' };

it('bills both visits of a technician, whose service the office thinks of only then', async ({ openTill, world }) => {
  const { works, workSegments, workLines } = world.cloud.state;
  // Whatever the hour, its plan isn't over yet: the phone proposes the last hour.
  const now = new Date().toISOString();
  works.put({ ...works.get('int-montaggio')!, plannedStartAt: now, plannedEndAt: now });
  const phone = await openTill(390, 800);
  const bruno = new Technician(phone);
  await phone.signIn('bruno');
  await bruno.press('Vai a interventi');
  await bruno.button(/^1\. /).waitFor();
  await bruno.open(ASSEMBLY);
  await bruno.openCard('Orari');
  await bruno.tellHours();

  await bruno.openCard('Orari');
  await bruno.press(/^Dalle: /);
  await bruno.press('Giorno prima');
  await bruno.press('Fatto');
  await phone.text(/^Hai già registrato/).waitFor();
  // Just after midnight the first visit is one of yesterday.
  const goOn = (await bruno.button('No, nient’altro').isVisible()) ? 'No, nient’altro' : 'Avanti';
  await bruno.press(goOn);
  await phone.text('Scegli se le ore si aggiungono').waitFor();
  await phone.page.getByRole('radio', { name: 'Si aggiungono' }).click();
  await bruno.press(goOn);
  const worked = () => workSegments.where('workId', 'int-montaggio');
  await expect.poll(() => worked().length).toBe(2);

  const office = await openTill();
  await office.signIn('nadia');
  await office.button('Porto Antico').click();
  await office.button('Vai a interventi').click();
  await office.page.getByRole('tab', { name: 'Elenco' }).click();
  await office.button(/^#\d+ Montare la macchina/).click();
  await office.button('Aggiungi').click();
  await office.text('Manodopera').click();
  await office.button('Aggiungi').click();
  await office.text(/^Le ore già registrate \(.*\) ora sono su «Manodopera»\.$/).waitFor();
  const labour = workLines.where('workId', 'int-montaggio').find(({ serviceId }) => serviceId === 'manodopera')!;
  expect(worked().map(({ workProductId }) => workProductId)).toEqual([labour.id, labour.id]);

  // A colleague in the office is faster, and what was typed stays.
  await office.button(/^Filtro dell’acqua, /).click();
  const quantity = office.page.getByRole('textbox', { name: 'Quantità' });
  await quantity.fill('9');
  const filter = workLines.get('int-montaggio-filtro')!;
  workLines.delete(filter.id);
  workLines.put({ ...filter, id: 'theirs', quantity: '3' });
  await office.button('Salva').click();
  await office.text(/adesso è 3 /).waitFor();
  expect(await quantity.inputValue()).toBe('9');
  await office.button('Salva').click();
  const filters = () => workLines.where('workId', 'int-montaggio').filter(({ serviceId }) => serviceId === 'filtro');
  await expect.poll(() => filters().map((line) => line.quantity)).toEqual(['9']);
});
