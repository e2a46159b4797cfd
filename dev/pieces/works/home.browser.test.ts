import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { startPieces } from '../start-pieces';

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

const shown = { visible: true };
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).filter(shown).first();
const tab = (name: string) => page.getByRole('tab', { name, exact: true });
const text = (words: string | RegExp) => page.getByText(words, { exact: true }).filter(shown).first();

it('leads a technician through the day, but first to what is overdue', async () => {
  page = await pieces.open('works?as=bruno');
  await page.getByLabel(/^Mappa con \d punti numerati$/).waitFor();
  await button('Naviga').waitFor();
  await button('1. Cambio del banco').click();
  await text('Intervento #1043').waitFor();
  await page.context().close();

  page = await pieces.open('works?as=irene');
  await text('Prima chiudi l’intervento scaduto').waitFor();
  expect(await text('Niente in programma per oggi.').count()).toBe(0);
});

/** The works of a busy month, and one among them that somebody looks for. */
function planMonth(): void {
  const { works } = pieces.world.cloud.state;
  const like = works.get('int-in-due')!;
  for (let index = 0; index < 1000; index++) {
    const day = `${new Date().toISOString().slice(0, 7)}-${String((index % 28) + 1).padStart(2, '0')}`;
    works.put({
      ...like,
      id: `tanti-${index}`,
      number: 5000 + index,
      title: index === 700 ? 'Vetrina da tarare' : `Giro ${index}`,
      plannedStartAt: `${day}T08:00:00.000Z`,
      plannedEndAt: `${day}T09:00:00.000Z`,
    });
  }
}

it('finds one work among a thousand, and reads it again after it was opened', async () => {
  planMonth();
  page = await pieces.open('works?as=nadia');
  const slowed = await page.context().newCDPSession(page);
  await slowed.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  await tab('Calendario').click();
  await button(/^1, 3\d interventi$/).waitFor();
  await page.getByPlaceholder('Cerca').pressSequentially('vetrina');
  await button('1, 1 interventi').click();
  await button('Vetrina da tarare').click();
  await text('Intervento #5700').waitFor();

  const { works } = pieces.world.cloud.state;
  works.put({ ...works.get('tanti-700')!, title: 'Vetrina tarata' });
  await button('Indietro').click();
  await button('Vetrina tarata').waitFor();
  await tab('Elenco').click();
  await button('Stato: Tutti').click();
  await button(/^Pianificato/).click();
  await button(/^#5700 Vetrina tarata/).waitFor();
  await expect.poll(() => page.getByRole('button', { name: /^#/ }).filter(shown).count()).toBe(1);
});

it('scrolls a list of days and works to its end', async () => {
  planMonth();
  page = await pieces.open('works?as=nadia', { width: 390 });
  await tab('Elenco').click();
  await button('Stato: Tutti').click();
  await button(/^Pianificato/).click();
  await button(/^#5000 /).waitFor();
  await page.mouse.move(200, 600);
  await page.mouse.wheel(0, 500_000);
  await text('DA PIANIFICARE').waitFor({ state: 'detached' });
  await button(/^#5\d+ Giro \d+, /).waitFor();
  await expect.poll(() => page.getByRole('button', { name: /^#/ }).filter(shown).count()).toBeLessThan(40);
});

it.each([
  ['on the day that is shown', ['Successivo'], /^Inizio pianificato: .*, 09:00$/],
  ['on none that has passed', ['Precedente'], 'Inizio pianificato'],
  ['on none of a month without a chosen day', ['Successivo', 'Mese'], 'Inizio pianificato'],
])('plans a work %s', async (_where, presses, start) => {
  page = await pieces.open('works?as=nadia');
  await tab('Calendario').click();
  await tab('Giorno').click();
  for (const press of presses) await (press === 'Mese' ? tab : button)(press).click();
  await button('Nuovo').click();
  await button(/^Mansione\. /).click();
  await page.getByRole('textbox', { name: 'Titolo' }).fill('Pulire il furgone');
  await button('Avanti').click();
  await button(start).waitFor();
});
