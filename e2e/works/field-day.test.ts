import { expect } from 'vitest';
import { loseOnce } from '../../dev/pieces/works/lose-once';
import type { World } from '../../dev/world';
import { wallLabel, wallOfInstant } from '../../src/domain/works/times/day-time';
import { JOBS, planDay, SHARED } from './plan';
import { Technician, type Job, type Told } from './technician';
import { it, type TillPage } from '../till-page';

const clock = (instant: string) => wallLabel(wallOfInstant(instant, 'Europe/Rome')!);

/** What the cloud has of a job, as the phones showed it. */
function doneOn({ cloud: { state } }: World, workId: string): Told {
  const answers = [...state.checklistAnswers].filter((answer) => answer.workId === workId);
  const photos = answers.filter(({ field }) => field.kind === 'PHOTO').flatMap(({ value }) => value);
  const hours = state.workSegments.where('workId', workId);
  return {
    hours: hours.map(({ startAt, endAt }) => `${clock(startAt)} – ${clock(endAt)}`).toSorted(),
    notes: state.works.get(workId)!.notes.map(({ body }) => body),
    photos: new Set(photos).size,
  };
}

const openList = (office: TillPage) => office.page.getByRole('tab', { name: 'Elenco' }).click();

async function instruct(office: TillPage, title: string, instructions: string): Promise<void> {
  await office.button(new RegExp(`^#\\d+ ${title}`)).click();
  await office.button('Modifica lavoro').click();
  await office.page.getByRole('textbox', { name: "Che cosa c'è da fare" }).fill(instructions);
  await office.button('Salva').click();
  await office.button('Modifica lavoro').waitFor();
  await office.button('Indietro').click();
}

async function sendReport(office: TillPage, title: string): Promise<void> {
  await office.button(new RegExp(`^#\\d+ ${title}`)).click();
  await office.button('Richiedi l’invio').click();
  await office.button('Invia di nuovo').waitFor();
  await office.button('Indietro').click();
}

it(
  'brings home what two technicians did, half of it in cellars, while the office changed their jobs',
  { timeout: 300_000 },
  async ({ openTill, world }) => {
    const { state } = world.cloud;
    const idOf = planDay(world);
    const workOf = ({ title }: Job) => state.works.get(idOf.get(title)!)!;

    const [bruno, anna] = [new Technician(await openTill(390, 800)), new Technician(await openTill(390, 800))];
    for (const [name, { phone, press, button }] of Object.entries({ bruno, anna })) {
      await phone.signIn(name);
      await press('Vai a interventi');
      await button(/^1\. /).waitFor();
    }
    const office = await openTill();
    await office.signIn('nadia');
    await office.button('Porto Antico').click();
    await office.button('Vai a interventi').click();
    await openList(office);

    const [cellar, assembly, ...others] = JOBS.bruno;
    bruno.phone.network = 'off';
    const inCellars = async () => {
      await bruno.open(cellar);
      await bruno.press('Compila');
      await bruno.readAssets(cellar.assets!);
      await bruno.phone.restart();
      await bruno.press('Vai a interventi');
      await bruno.open(cellar);
      await bruno.finish({ ...cellar, assets: [] });
      for (const job of [assembly, ...others]) {
        await bruno.open(job);
        await bruno.finish(job);
      }
      await bruno.open(SHARED);
      await bruno.openCard('Orari');
      await bruno.tellHours();
      await bruno.openCard('Foto');
      await bruno.addPhoto();
    };
    const inTown = async () => {
      await anna.open(SHARED);
      await anna.openCard('Cosa hai fatto');
      await anna.answer('Rubinetto');
      await anna.openCard('Orari');
      await anna.tellHours();
      await anna.openCard('Foto');
      await anna.addPhoto();
      await anna.press('Indietro');
      for (const job of JOBS.anna) {
        await anna.open(job);
        await anna.finish(job);
      }
    };
    const atDesk = async () => {
      await instruct(office, assembly.title, `${assembly.title}\nCitofonare a Parodi`);
      await instruct(office, SHARED.title, 'Il banco nuovo arriva alle nove');
    };
    await Promise.all([inCellars(), inTown(), atDesk()]);

    world.faults.next({ kind: 'status', status: 503 }, 'Upload');
    await loseOnce(bruno.phone.device, 'PosFieldAddWorkSegment');
    const arrives = bruno.phone.device.waitForEvent('request', (request) =>
      Boolean(request.postData()?.includes('PosFieldAddWorkNote')),
    );
    bruno.phone.network = 'on';
    await bruno.phone.comeBack();
    await arrives;
    await bruno.phone.restart();
    for (const job of JOBS.bruno) await expect.poll(() => workOf(job).status, { timeout: 60_000 }).toBe('done');
    await expect.poll(() => state.workSegments.where('workId', workOf(SHARED).id).length).toBe(2);

    await anna.phone.comeBack();
    await anna.open(SHARED);
    await anna.openCard('Note');
    await anna.writeNote('Banco provato');
    await anna.close();
    await expect.poll(() => workOf(SHARED).status).toBe('done');

    expect(workOf(assembly).instructions).toBe(`${assembly.title}\nCitofonare a Parodi`);
    expect(workOf(SHARED).instructions).toBe('Il banco nuovo arriva alle nove');
    await office.button('Stato: Tutti').click();
    await office.button(/^Fatto/).click();
    for (const [title, id] of idOf) {
      const told = [bruno, anna].flatMap((technician) => technician.told.get(title) ?? []);
      const notes = told.flatMap((theirs) => theirs.notes);
      expect(doneOn(world, id)).toEqual({
        hours: told.flatMap((theirs) => theirs.hours).toSorted(),
        notes,
        photos: told.reduce((sum, { photos }) => sum + photos, 0),
      });
      await sendReport(office, title);
      const { body } = [...state.emails].at(-1)!;
      for (const note of notes) expect(body).toContain(note);
    }
    expect(state.emails.size).toBe(idOf.size);
  },
);
