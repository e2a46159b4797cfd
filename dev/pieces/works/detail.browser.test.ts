import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { startPieces } from '../start-pieces';
import { inFrontOf } from './in-front';
import { loseOnce } from './lose-once';

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

const shown = { visible: true };
const { button, field, text } = inFrontOf(() => page);
const open = (who: string, workId: string) => pieces.open(`works?page=WorkDetail&as=${who}&workId=${workId}`);

it('keeps what is typed in a section when the work can’t be read again', async () => {
  page = await open('nadia', 'int-di-nessuno');
  await button('Modifica lavoro').click();
  await field("Che cosa c'è da fare").fill('Portare la guarnizione');
  await button('Nota').click();
  await field('Nuova nota').fill('Ha richiamato');
  pieces.world.faults.next({ kind: 'status', status: 503 }, 'PosWork');
  await button('Aggiungi').click();
  await text('Non riesco a leggere gli interventi').waitFor();
  await button('Riprova').click();
  await text('Ha richiamato').waitFor();
  expect(await field("Che cosa c'è da fare").inputValue()).toBe('Portare la guarnizione');
});

it('closes with a late answer only the section that was saved', async () => {
  page = await open('nadia', 'int-di-nessuno');
  await button('Modifica quando').click();
  pieces.world.faults.next({ kind: 'late', ms: 1500 }, 'PosUpdateWork');
  await button('Salva').click();
  await button('Annulla').click();
  await button('Modifica lavoro').click();
  await field("Cos'è stato fatto").fill('Cambiato il filtro');
  await text('Pianificato').waitFor();
  await expect.poll(() => pieces.world.cloud.state.works.get('int-di-nessuno')!.status).toBe('scheduled');
  await page.waitForTimeout(1000);
  expect(await field("Cos'è stato fatto").inputValue()).toBe('Cambiato il filtro');
});

it('turns into the technician’s page only once nothing is being written any more', async () => {
  const { works } = pieces.world.cloud.state;
  const work = works.get('int-di-nessuno')!;
  const [away, today] = [40, 0].map((days) => new Date(Date.now() + days * 86_400_000).toISOString());
  const plannedFor = (start: string) =>
    works.put({
      ...work,
      assignedStaffIds: ['dip-bruno'],
      status: 'scheduled',
      plannedStartAt: start,
      plannedEndAt: null,
    });
  plannedFor(away!);
  page = await open('bruno', 'int-di-nessuno');
  await button('Nota').click();
  await field('Nuova nota').fill('Arrivo');
  plannedFor(today!);
  const pulled = page.waitForResponse((answer) => (answer.request().postData() ?? '').includes('PosFieldWork'));
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await pulled;
  await page.waitForTimeout(1000);
  expect(await field('Nuova nota').inputValue()).toBe('Arrivo');
  await button('Annulla').click();
  await button('Compila').waitFor();
});

it('lets a technician fill in at once what they have planned for themselves', async () => {
  const { works } = pieces.world.cloud.state;
  const unplanned = { status: 'to_schedule', plannedStartAt: null, plannedEndAt: null } as const;
  works.put({ ...works.get('int-di-nessuno')!, ...unplanned, assignedStaffIds: ['dip-bruno'] });
  page = await open('bruno', 'int-di-nessuno');
  await button('Modifica quando').click();
  await button('Salva').click();
  await button('Compila').waitFor();
});

it('keeps what is typed on while a save is under way', async () => {
  page = await open('nadia', 'man-furgone');
  await page.getByRole('tab', { name: 'Sì', exact: true }).click();
  pieces.world.faults.next({ kind: 'late', ms: 2000 }, 'PosAnswerWorkChecklist');
  await button('Salva').click();
  await field('Altro da dire').fill('Una gomma è a terra');
  await page.getByText('Risposte salvate.').waitFor();
  expect(await field('Altro da dire').inputValue()).toBe('Una gomma è a terra');

  await button('Modifica lavoro').click();
  await field('Titolo').fill('Furgone bianco');
  pieces.world.faults.next({ kind: 'late', ms: 2000 }, 'PosUpdateWork');
  await page.getByRole('button', { name: 'Salva', exact: true }).filter(shown).first().click();
  await field("Che cosa c'è da fare").fill('Gonfiare le gomme');
  await page.getByText('Furgone bianco').waitFor();
  await page.getByRole('button', { name: 'Salva', exact: true }).filter(shown).first().click();
  await button('Modifica lavoro').waitFor();
  expect(pieces.world.cloud.state.works.get('man-furgone')).toMatchObject({
    title: 'Furgone bianco',
    instructions: 'Gonfiare le gomme',
  });
});

it('adds a line once, though its answer was lost, and forgets what went wrong before', async () => {
  const OFFLINE = 'Controlla la connessione e riprova.';
  page = await open('nadia', 'int-in-due');
  pieces.world.faults.next({ kind: 'status', status: 503 }, 'PosChangeWorkStatus');
  await button('Altro').click();
  await button('Avvia').click();
  await text(OFFLINE).waitFor();

  const add = async () => {
    await button('Aggiungi').click();
    await page.getByRole('radio', { name: 'Filtro dell’acqua' }).click();
    await button('Aggiungi').click();
  };
  await loseOnce(page, 'PosAddWorkProduct');
  await add();
  await page.getByRole('dialog').getByText(OFFLINE).waitFor();
  await button('Annulla').click();
  await add();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await button('Filtro dell’acqua, 1 pz').waitFor();
  const lines = pieces.world.cloud.state.workLines.where('workId', 'int-in-due');
  expect(lines.filter(({ serviceId }) => serviceId === 'filtro')).toHaveLength(1);
  expect(await page.getByText(OFFLINE).count()).toBe(0);
});

it('asks before a note is lost, and keeps what is typed on while it is stored', async () => {
  page = await open('nadia', 'int-di-nessuno');
  await button('Nota').click();
  await field('Nuova nota').fill('Ha richiamato');
  await page.getByRole('button', { name: 'Indietro', exact: true }).filter(shown).first().click();
  await text('La nota che stavi scrivendo andrà persa.').waitFor();
  await button('Continua').click();
  pieces.world.faults.next({ kind: 'late', ms: 1000 }, 'PosAddWorkNote');
  await button('Aggiungi').click();
  await field('Nuova nota').fill('Ha richiamato due volte');
  await text('Ha richiamato').waitFor();
  await page.waitForTimeout(500);
  expect(await field('Nuova nota').inputValue()).toBe('Ha richiamato due volte');
});

it('says that there is nobody to work only once the staff was read', async () => {
  page = await open('nadia', 'int-di-nessuno');
  pieces.world.faults.next({ kind: 'late', ms: 2000 }, 'PosStaffMembers');
  await button('Registra').click();
  await text('1 di 2 · QUANTO').waitFor();
  expect(await page.getByText('Non ci sono tecnici').count()).toBe(0);
  await page.getByRole('radio', { name: 'Bruno Olcese' }).click();
});

it('asks no more for the answers of a task that was skipped', async () => {
  page = await open('nadia', 'man-furgone');
  await button('Completa').click();
  await page.getByText(/^Rispondi prima/).waitFor();
  const skip = async () => {
    await button('Altro').click();
    await button('Salta').click();
    await field('Motivo').fill('È in officina');
    await button('Salta').click();
  };
  pieces.world.faults.next({ kind: 'status', status: 503 }, 'PosCancelWork');
  await skip();
  await text('Controlla la connessione e riprova.').waitFor();
  await skip();
  await text('Annullato').waitFor();
  expect(await page.getByText(/^Rispondi prima|^Obbligatorio$/).count()).toBe(0);
  expect(await page.getByText('È in officina').count()).toBe(1);
});

it('never changes what another office has changed since the page was opened, unless somebody means it', async () => {
  const { works } = pieces.world.cloud.state;
  const id = 'int-in-due';
  page = await open('nadia', id);
  await button('Modifica lavoro').click();
  await field('Titolo').fill('Banco da tre metri');
  works.put({ ...works.get(id)!, title: 'Banco e lavello' });
  await button('Salva').click();
  await page.getByText(/^Intanto qualcun altro l’ha cambiato/).waitFor();
  expect(works.get(id)!.title).toBe('Banco e lavello');
  await button('Salva').click();
  await button('Modifica lavoro').waitFor();
  expect(works.get(id)!.title).toBe('Banco da tre metri');

  works.put({ ...works.get(id)!, status: 'done' });
  await button('Altro').click();
  await button('Annulla').click();
  await button('Annulla').click();
  await page.getByText(/l’ha portato su «Fatto»/).waitFor();
  expect(works.get(id)!.status).toBe('done');
});

async function move(end: string, how: string): Promise<void> {
  await button(new RegExp(`^${end}: `)).click();
  await button(how).click();
  await button('Fatto').click();
}

it('ends hours on the day to which their start is moved, while they are recorded and corrected', async () => {
  const { workSegments } = pieces.world.cloud.state;
  const id = 'int-ieri';
  page = await open('nadia', id);
  await button('Registra').click();
  await move('Dalle', 'Giorno prima');
  await button('Avanti').click();
  await page.getByRole('radio', { name: 'Manodopera' }).click();
  await button('Registra').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await button(/^Ore: .*, 1 h 30 m/).click();
  await move('Inizio', 'Giorno prima');
  await button('Salva').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  const lasted = workSegments.where('workId', id).map(({ startAt, endAt }) => Date.parse(endAt) - Date.parse(startAt));
  expect(lasted).toEqual([90 * 60_000]);
});

it('closes a work whose hours the technician has told since, without billing them again', async () => {
  const { works, workSegments } = pieces.world.cloud.state;
  const id = 'int-prossimo';
  page = await open('nadia', id);
  await button('Completa').click();
  const problem = page.getByRole('alert').filter(shown);
  await move('Alle', 'Giorno prima');
  await button('Avanti').click();
  await problem.waitFor();
  await move('Alle', 'Giorno dopo');
  expect(await problem.count()).toBe(0);

  const hours = { workId: id, staffMemberId: 'dip-anna', note: null, workProductId: null };
  workSegments.put({ ...hours, id: 'told', startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' });
  await button('Avanti').click();
  await page.getByRole('radio', { name: 'Manodopera' }).click();
  await button('Registra').click();
  await page.getByText(/^Intanto sono arrivate altre ore: Anna Casaretto /).waitFor();
  await button('Sono le stesse').click();
  await expect.poll(() => works.get(id)!.status).toBe('done');
  expect(workSegments.where('workId', id)).toHaveLength(1);
});

it('takes the hours of one technician after the other’s, though the page is slow to show the first and an answer is lost', async () => {
  const { works, workSegments } = pieces.world.cloud.state;
  const id = 'int-di-nessuno';
  works.put({ ...works.get(id)!, status: 'scheduled' });
  page = await open('nadia', id);
  const record = async (name: string) => {
    await button('Registra').click();
    await page.getByRole('radio', { name }).click();
    await button('Avanti').click();
    await page.getByRole('radio', { name: 'Manodopera' }).click();
  };
  await record('Bruno Olcese');
  for (const ms of [0, 2000]) pieces.world.faults.next({ kind: 'late', ms }, 'PosWork');
  await button('Registra').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await record('Anna Casaretto');
  await page.getByRole('checkbox', { name: "Segna l'intervento come fatto" }).click();
  await page.waitForTimeout(3000);
  await loseOnce(page, 'PosRecordWork');
  await button('Registra').click();
  await page.getByRole('dialog').getByText('Controlla la connessione e riprova.').waitFor();
  // By now the page shows what was recorded, and the same press must not record it again.
  await page.waitForTimeout(1000);
  await button('Registra').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(workSegments.where('workId', id)).toHaveLength(2);
});

it('saves what was done on a work that somebody else has closed meanwhile', async () => {
  const { works } = pieces.world.cloud.state;
  const id = 'int-in-due';
  works.put({ ...works.get(id)!, status: 'scheduled' });
  page = await open('nadia', id);
  await button('Completa').click();
  await field("Cos'è stato fatto").fill('Cambiato il rubinetto');
  works.put({ ...works.get(id)!, status: 'done' });
  await button('Completa').click();
  await page.getByText(/l’ha segnato come fatto/).waitFor();
  expect(await field("Cos'è stato fatto").inputValue()).toBe('Cambiato il rubinetto');
  await button('Completa').click();
  await expect.poll(() => works.get(id)!.performedWork).toBe('Cambiato il rubinetto');
});
