import { chromium, type Page } from 'playwright-core';
import { afterEach, expect, it, onTestFinished } from 'vitest';
import { dayOfInstant } from '../../../src/domain/works/times/days-in-zone';
import { installedBrowser } from '../../web/browser';
import { startPieces } from '../start-pieces';
import { inFrontOf } from './in-front';

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

const PHONE = { width: 390, height: 800 };
const shown = { visible: true };
const { button, field, text } = inFrontOf(() => page);
const open = (workId: string) => pieces.open(`works?page=WorkCompile&workId=${workId}`, PHONE);

it('takes a work from its assets to the cloud, which then counts it as done', async () => {
  page = await open('int-spine');
  for (const code of ['spi-003', 'spi-004', 'fri-001']) {
    await button('Scrivi').click();
    await field('Codice del bene').fill(code);
    await button('Usa').click();
    if (code !== 'fri-001') await button('Sì').click();
    await button('Salva').click();
    await text(`${code.toUpperCase()} salvato`).waitFor();
  }
  for (const title of ['Cosa hai fatto e quanto', 'Quanto ci hai messo?', 'Vuoi aggiungere qualcosa?', 'Foto']) {
    await button('Avanti').click();
    await text(title).waitFor();
  }
  await button('Avanti').click();
  await button('Salta').click();
  await button('Fatto').click();
  await text('Calendario').waitFor();
  const { works, workSegments } = pieces.world.cloud.state;
  await expect.poll(() => works.get('int-spine')!.status).toBe('done');
  expect(workSegments.where('workId', 'int-spine')).toMatchObject([{ staffMemberId: 'dip-bruno' }]);
});

it('takes the second half of a double tap for nothing', async () => {
  page = await open('int-montaggio');
  // What has come up by itself takes no tap at first.
  await button('Avanti').click({ trial: true });
  const { x, y } = (await button('Avanti').boundingBox())!;
  await page.mouse.dblclick(x + 20, y + 20, { delay: 10 });
  await text('Attacco dell’acqua').waitFor();
  await page.waitForTimeout(400);
  expect(await text('Perché è spento').isVisible()).toBe(false);
});

it('asks only about what was typed in the step that is left', async () => {
  // An hour that is recorded already isn't proposed again.
  const { workSegments } = pieces.world.cloud.state;
  for (const { id } of workSegments.where('workId', 'int-spine')) workSegments.delete(id);
  page = await open('int-montaggio');
  await field('Quantità di Filtro dell’acqua').fill('2');
  await button('Indietro').click();
  await text('Uscire senza salvare?').waitFor();
  await button('Continua').click();
  await button('Avanti').click();
  await button('Rubinetto').click();
  await text('Il tuo rapporto').waitFor();
  await button('Avanti').click();
  await text('Quanto ci hai messo?').waitFor();
  await button('Avanti').click();
  await field('Nota').fill('Niente');
  await button('Salta').click();
  await text('Vuoi aggiungere foto?').waitFor();
  await page.getByRole('button', { name: 'Indietro', exact: true }).filter(shown).first().click();
  await text('Calendario').waitFor();
});

it('loses nothing about an asset when the phone is turned, or the page left by mistake', async () => {
  page = await open('int-consegna');
  await button('Scrivi').click();
  await field('Codice del bene').fill('fri-003');
  await page.setViewportSize({ width: 800, height: 390 });
  await text('Passo 1 di 7 · Beni').waitFor();
  await button('Usa').click();
  await button('Sì').click();
  await page.getByRole('button', { name: 'Indietro', exact: true }).filter(shown).first().click();
  await text('Uscire senza salvare?').waitFor();
  await button('Continua').click();
  await button('Salva').click();
  await text('FRI-003 salvato').waitFor();
  await page.getByRole('button', { name: 'Indietro', exact: true }).filter(shown).first().click();
  await text('Calendario').waitFor();
});

/** Opens the hours of a work that took two hours the day before yesterday, and answers that day. */
async function openSecondDay(): Promise<string> {
  const { workSegments } = pieces.world.cloud.state;
  const [some] = workSegments;
  for (const { id } of workSegments.where('staffMemberId', 'dip-bruno')) workSegments.delete(id);
  const day = dayOfInstant(new Date(Date.now() - 2 * 86_400_000), 'Europe/Rome')!;
  const hours = { startAt: `${day}T13:00:00.000Z`, endAt: `${day}T15:00:00.000Z`, workProductId: null };
  workSegments.put({ ...some!, ...hours, id: 'first-day', workId: 'int-montaggio', staffMemberId: 'dip-bruno' });
  page = await pieces.open('works?page=WorkCompile&workId=int-montaggio&step=hours', PHONE);
  return day;
}
const choose = (name: string) => page.getByRole('radio', { name }).click();
const worked = () => pieces.world.cloud.state.workSegments.where('workId', 'int-montaggio');

async function move(bound: RegExp, step: string, times = 1): Promise<void> {
  await button(bound).click();
  for (let time = 0; time < times; time++) await button(step).click();
  await button('Fatto').click();
}

it('bills the second day of a work, and keeps what was corrected of the first', async () => {
  const day = await openSecondDay();
  await move(/^Alle: /, 'Ora dopo');
  await button('Avanti').click();
  await text('Scegli se hai lavorato anche dopo.').waitFor();
  await choose('Sì, aggiungi altre ore');
  await button('Avanti').click();
  await text('Calendario').waitFor();
  await expect.poll(() => worked().length).toBe(2);
  await expect.poll(() => worked()[0]!.endAt).toBe(`${day}T15:15:00.000Z`);

  // Today's are told now: nothing is asked any more.
  page = await pieces.open('works?page=WorkCompile&workId=int-montaggio&step=hours', PHONE);
  await button('Avanti').click();
  await text('Calendario').waitFor();
});

it('takes hours that were moved to today for an answer, and asks once about an end that is still to come', async () => {
  const day = await openSecondDay();
  await move(/^Dalle: /, 'Giorno dopo', 2);
  await text('Totale 2 h 0 min').waitFor();
  await move(/^Alle: /, 'Giorno prima');
  await button('Avanti').click();
  const wrongEnd = text('L’ora di fine deve essere dopo quella di inizio.');
  await wrongEnd.waitFor();
  await move(/^Alle: /, 'Giorno dopo', 2);
  await wrongEnd.waitFor({ state: 'detached' });
  await choose('Si aggiungono');
  await button('Avanti').click();
  await text('Queste ore finiscono più tardi di adesso. Se è giusto, premi di nuovo «Avanti».').waitFor();
  await button('Avanti').click();
  await text('Calendario').waitFor();
  await expect.poll(() => worked().length).toBe(2);
  expect(worked()[0]!.startAt).toBe(`${day}T13:00:00.000Z`);
});

it('adds a visit of another day without asking for a later one', async () => {
  const day = await openSecondDay();
  await move(/^Dalle: /, 'Giorno prima');
  await button('Avanti').click();
  await text('Scegli se le ore si aggiungono o correggono le altre.').waitFor();
  await choose('Si aggiungono');
  await button('Avanti').click();
  await text('Calendario').waitFor();
  await expect
    .poll(() =>
      worked()
        .map(({ startAt }) => startAt < day)
        .toSorted(),
    )
    .toEqual([false, true]);
});

it.each(['nothing', 'the first day'])('proposes no hours of today for two days of which %s is told', async (told) => {
  const { works, workSegments } = pieces.world.cloud.state;
  const [first, second] = [2, 1].map((ago) => dayOfInstant(new Date(Date.now() - ago * 86_400_000), 'Europe/Rome')!);
  const plan = { plannedStartAt: `${first}T13:00:00.000Z`, plannedEndAt: `${second}T11:00:00.000Z` };
  works.put({ ...works.get('int-montaggio')!, ...plan });
  await openSecondDay();
  if (told === 'nothing') {
    workSegments.delete('first-day');
    page = await pieces.open('works?page=WorkCompile&workId=int-montaggio&step=hours', PHONE);
  } else await choose('Sì, aggiungi altre ore');
  await button('Avanti').click();
  await text('L’ora di fine deve essere dopo quella di inizio.').waitFor();
  await move(/^Dalle: /, 'Ora prima', 4);
  await button('Avanti').click();
  await text('Calendario').waitFor();
  const hours = { startAt: `${second}T10:00:00.000Z`, endAt: plan.plannedEndAt };
  await expect.poll(worked).toContainEqual(expect.objectContaining(hours));
});

/** The page of a work for two, on which nothing is missing but hours. */
async function openShared(hours: 'hers' | 'none', change: object = {}): Promise<void> {
  const { customers, works, workSegments } = pieces.world.cloud.state;
  const gone = hours === 'none' ? [...workSegments] : workSegments.where('staffMemberId', 'dip-bruno');
  for (const { id } of gone) workSegments.delete(id);
  for (const customer of customers) customers.put({ ...customer, kind: 'fiscal' });
  works.put({ ...works.get('int-in-due')!, performedWork: 'Montato il banco', ...change });
  page = await pieces.open('works?page=WorkDetail&workId=int-in-due', PHONE);
}

it('asks the second of two technicians for their hours before they end the work', async () => {
  const { works, workSegments } = pieces.world.cloud.state;
  await openShared('hers');
  await text(/^Anna .* 2 h$/).waitFor();
  await button('Fatto').click();
  await text(/^Ore già registrate: Anna .* Hai lavorato anche tu\?$/).waitFor();
  await button('No, io no').click();
  await text('Tutto giusto?').waitFor();
  await button('Indietro').click();
  await button('Avanti').click();
  await text('Tutto giusto?').waitFor();
  await button('Fatto').click();
  await expect.poll(() => works.get('int-in-due')!.status).toBe('done');
  const told = workSegments.where('workId', 'int-in-due').map(({ staffMemberId }) => staffMemberId);
  expect(told.toSorted()).toEqual(['dip-anna', 'dip-bruno']);
});

it('leaves the question to somebody whose colleague closes the work meanwhile', async () => {
  const { works } = pieces.world.cloud.state;
  await openShared('hers', { status: 'scheduled' });
  await button('Fatto').click();
  await button('No, io no').waitFor();
  works.put({ ...works.get('int-in-due')!, status: 'done' });
  const pulled = page.waitForResponse((response) => Boolean(response.request().postData()?.includes('PosFieldWork(')));
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await pulled;
  await page.waitForTimeout(500);
  await button('No, io no').click();
  await text('Tutto giusto?').waitFor();
});

it('takes neither the plan of yesterday nor the last hour for granted', async () => {
  const day = dayOfInstant(new Date(Date.now() - 86_400_000), 'Europe/Rome')!;
  const [plannedStartAt, plannedEndAt] = [`${day}T07:00:00.000Z`, `${day}T11:00:00.000Z`];
  await openShared('none', { status: 'scheduled', plannedStartAt, plannedEndAt });
  await button('Compila').click();
  await button('Avanti').click();
  await text('Quanto ci hai messo?').waitFor();
  await button('Avanti').click();
  await text('Scegli quando ci hai lavorato.').waitFor();
  await page
    .getByRole('radio', { name: /^Ieri / })
    .first()
    .click();
  await text('Totale 4 h 0 min').waitFor();
  await button('Avanti').click();
  const told = () => pieces.world.cloud.state.workSegments.where('workId', 'int-in-due');
  await expect.poll(told).toMatchObject([{ startAt: plannedStartAt, endAt: plannedEndAt }]);
});

it('offers no hours of today that were told of a work that has left the phone', async () => {
  const { works, workSegments } = pieces.world.cloud.state;
  for (const { id } of workSegments) workSegments.delete(id);
  const ago = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
  // Overdue at any hour: that brings it to a phone that never had it.
  const times = { createdAt: ago(80), plannedStartAt: ago(80), plannedEndAt: ago(76) };
  works.put({ ...works.get('int-montaggio')!, ...times });
  const told = { workId: 'int-di-nessuno', staffMemberId: 'dip-bruno', note: null, workProductId: null };
  workSegments.put({ ...told, id: 'told', startAt: ago(2), endAt: ago(0) });
  page = await pieces.open('works?page=WorkCompile&workId=int-montaggio&step=hours', PHONE);
  await text('Quando ci hai lavorato?').waitFor();
  await expect.poll(() => page.getByRole('radio').count()).toBe(1);
});

/** How many strokes stand side by side on the sheet. */
const strokesOn = (sheet: HTMLCanvasElement): number => {
  const { width, height } = sheet;
  const { data } = sheet.getContext('2d')!.getImageData(0, 0, width, height);
  const hasInk = (x: number) => Array.from({ length: height }).some((_, y) => data[(y * width + x) * 4 + 3]! > 0);
  return Array.from({ length: width }, (_, x) => hasInk(x)).filter((ink, x, columns) => ink && !columns[x - 1]).length;
};

it('keeps the whole signature when the phone is turned', async () => {
  page = await pieces.open('works?page=WorkCompile&workId=int-montaggio&step=signature', { ...PHONE, hasTouch: true });
  await field('Chi firma').fill('Mario');
  await page.setViewportSize({ width: 800, height: 390 });
  await button('Firma').click();
  const sheet = page.locator('canvas');
  for (const x of [40, 400, 720]) await sheet.tap({ position: { x, y: 40 } });
  await page.setViewportSize(PHONE);
  await expect.poll(() => sheet.evaluate((canvas) => canvas.clientWidth)).toBeLessThan(400);
  await expect.poll(() => sheet.evaluate(strokesOn)).toBe(3);
  await button('Fatto').click();
  await text('Firmato da Mario.').waitFor();
});

it('drops a picture whose window was closed before it was kept', async () => {
  const camera = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'];
  const browser = await chromium.launch({ ...installedBrowser(), args: camera });
  onTestFinished(() => browser.close());
  page = await browser.newPage({ viewport: PHONE });
  await page.goto(`${pieces.world.url}/works?page=WorkCompile&workId=int-montaggio&step=photos`);
  await text('Obbligatoria').waitFor();
  await page.evaluate(() => {
    const { getDirectory } = StorageManager.prototype;
    StorageManager.prototype.getDirectory = async function late(this: StorageManager) {
      await new Promise((done) => setTimeout(done, 1000));
      return getDirectory.call(this);
    };
  });
  await button('Scatta').click();
  await page.locator('video').waitFor();
  await page.waitForTimeout(1000);
  await button('Scatta').click();
  await button('Annulla').click();
  await page.locator('video').waitFor({ state: 'detached' });
  await button('Scatta').click();
  await page.locator('video').waitFor();
  await page.waitForTimeout(2500);
  expect(await text('Scatta una foto').isVisible()).toBe(true);
  await button('Annulla').click();
  await text('Obbligatoria').waitFor();
});

it('leads past the services where none can be added', async () => {
  const { workLines } = pieces.world.cloud.state;
  for (const { id } of workLines.where('workId', 'int-montaggio')) workLines.delete(id);
  page = await open('int-montaggio');
  await text('Cosa hai fatto e quanto').waitFor();
  await button('Salta').click();
  await text('Quanto ci hai messo?').waitFor();
});
