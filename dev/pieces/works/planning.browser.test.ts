import type { Locator, Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { startPieces } from '../start-pieces';
import { inFrontOf } from './in-front';
import { loseOnce } from './lose-once';

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

const shown = { visible: true };
const { button, field } = inFrontOf(() => page);
const text = (words: string | RegExp) => page.getByText(words, { exact: true }).filter(shown).first();
const templates = () => [...pieces.world.cloud.state.checklistTemplates];

/** What scrolls cuts off what lies beyond its edge. */
const isInSight = (what: Locator) =>
  what.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });

it('saves a new template once, and shows it in the list', async () => {
  page = await pieces.open('works?page=WorkChecklists&as=nadia');
  await button('Nuovo modello').click();
  await button('Scelta').click();
  await button('Salva').click();
  await text('Dai un nome al modello.').waitFor();
  await field('Nome del modello').fill('Chiusura cucina');
  await field('Domanda').fill('Fuochi');
  await field('Nuova opzione').fill(' Spenti ');
  await field('Nuova opzione').press('Enter');
  await field('Nuova opzione').fill('Accesi');
  await button('+ Opzione').click();
  await loseOnce(page, 'PosSaveChecklistTemplate');
  await button('Salva').click();
  await text(/Potrebbe esserci già: .* tra i modelli\.$/).waitFor();
  await button('Salva').click();
  await button('Chiusura cucina').waitFor();
  const saved = templates().filter(({ name }) => name === 'Chiusura cucina');
  expect(saved).toHaveLength(1);
  expect(saved[0]!.fields).toMatchObject([{ label: 'Fuochi', options: ['Spenti', 'Accesi'] }]);
});

it('leaves alone what was opened before a late answer', async () => {
  page = await pieces.open('works?page=WorkChecklists&as=nadia');
  await button('Controllo del furgone').click();
  await field('Nome del modello').fill('Controllo del furgone bianco');
  pieces.world.faults.next({ kind: 'late', ms: 2500 }, 'PosSaveChecklistTemplate');
  const answered = page.waitForResponse((response) =>
    Boolean(response.request().postData()?.includes('PosSaveChecklistTemplate')),
  );
  await button('Salva').click();
  await button('Annulla').click();
  await button('Esci').click();
  await button('Sanificazione').click();
  await field('Nome del modello').waitFor();
  await answered;
  await page.waitForTimeout(500);
  expect(await field('Nome del modello').inputValue()).toBe('Sanificazione');
});

it('keeps a question and its place when the answer to a save was lost', async () => {
  page = await pieces.open('works?page=WorkChecklists&as=nadia');
  await button('Sanificazione').click();
  await button('Testo').click();
  await field('Domanda').fill('Chiavi consegnate a');
  await button('Sposta su').click();
  await loseOnce(page, 'PosSaveChecklistTemplate');
  await button('Salva').click();
  await text('Controlla la connessione e riprova.').waitFor();
  await button('Salva').click();
  await button('Nuovo modello').waitFor();
  const { fields } = templates().find(({ id }) => id === 'sanificazione')!;
  expect(fields.map(({ label }) => label)).toEqual([
    'Linea sanificata?',
    'Pressione',
    'Chiavi consegnate a',
    'Foto della spina',
  ]);
});

it('keeps what was written for a template that somebody deleted meanwhile', async () => {
  const { checklistTemplates } = pieces.world.cloud.state;
  const template = checklistTemplates.get('sanificazione')!;
  page = await pieces.open('works?page=WorkChecklists&as=nadia');
  await button('Sanificazione').click();
  await field('Nome del modello').fill('Sanificazione del mese');
  checklistTemplates.delete(template.id);
  await button('Salva').click();
  await text(/^Questa checklist non esiste più/).waitFor();
  expect(await field('Nome del modello').inputValue()).toBe('Sanificazione del mese');
  checklistTemplates.put(template);
});

it('says why a template that is in use can’t be deleted, and lets it be', async () => {
  page = await pieces.open('works?page=WorkChecklists&as=nadia');
  await button('Chiusura della cantina').click();
  await button('Archivia').click();
  await button('Archivia').click();
  await button('Chiusura della cantina').waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: 'Anche archiviati' }).click();
  await button('Chiusura della cantina').click();
  await button('Elimina').click();
  await button('Elimina').click();
  await text(/qualche mansione lo usa ancora/).waitFor();
  await button('Annulla').click();
  await text(/qualche mansione lo usa ancora/).waitFor({ state: 'detached' });
});

it('plans one work, though its customer was gone at first and its answer was lost', async () => {
  const { works, customers } = pieces.world.cloud.state;
  const before = works.size;
  page = await pieces.open('works?page=WorkCreate&kind=intervention&as=anna');
  await button('Cliente').click();
  await button('Bar Sport').click();
  await button('Avanti').click();
  await button('+ Nuovo indirizzo').click();
  customers.delete('bar-sport');
  await field('Via').fill('Via Pré');
  await field('CAP').fill('16126');
  await field('Città').fill('Genova');
  await button('Crea').click();
  await button('Circolo Nautico Sturla').click();
  await button('Indirizzo').click();
  await button('Sede · Via del Tritone 9 · Genova').click();
  await button('Avanti').click();
  await field("Che cosa c'è da fare").fill('Cambiare il filtro');
  await button('Avanti').click();
  await button('Inizio pianificato').click();
  await button(/^Inizio pianificato: /).click();
  await field('Giorno').fill('3/2/2027');
  await field('Ora').fill('9:3');
  await button('Fatto').click();
  await text('Scrivi l’ora così: 9:30.').waitFor();
  await field('Ora').fill('930');
  await button('Fatto').click();
  await button('Fine pianificata: mer 3 feb, 11:30').waitFor();
  await button('Avanti').dblclick();
  await loseOnce(page, 'PosCreateWork');
  await button('Crea intervento').click();
  await text(/Potrebbe esserci già: .* nell’elenco\.$/).waitFor();
  await button('Crea intervento').click();
  await text(/^Intervento #/).waitFor();
  expect(works.size).toBe(before + 1);
  expect([...works].at(-1)).toMatchObject({
    customerId: 'circolo-nautico',
    addressId: 'circolo-nautico-1',
    plannedStartAt: '2027-02-03T08:30:00.000Z',
  });
});

it('says beside the button what a new customer lacks, and shows where', async () => {
  page = await pieces.open('works?page=WorkCreate&as=nadia', { width: 390, height: 600 });
  await button('+ Nuovo cliente').click();
  const name = field('Ragione sociale');
  await field('Città').scrollIntoViewIfNeeded();
  await expect.poll(() => isInSight(name)).toBe(false);
  await button('Crea').click();
  expect(await isInSight(text('Scrivi la ragione sociale.'))).toBe(true);
  await expect.poll(() => isInSight(name)).toBe(true);
});

it('reads at the next step what a broken line kept from the last one', async () => {
  for (const operation of ['PosStaffMembers', 'PosPreviewRecurringWorks']) {
    pieces.world.faults.next({ kind: 'status', status: 503 }, operation);
  }
  page = await pieces.open('works?page=WorkCreate&kind=task&as=nadia');
  await field('Titolo').fill('Furgone');
  await button('Avanti').click();
  await text("Nessuno: è dell'ufficio").waitFor();
  await button('Inizio pianificato').click();
  await page.getByRole('tab', { name: 'Si ripete' }).click();
  await text('Controlla la connessione e riprova.').waitFor();
  await button('Avanti').click();
  await button('Crea 10 mansioni').waitFor();
});
