import { expect } from 'vitest';
import { it } from '../till-page';

it('takes people from the till to their works and back, each to their own place', async ({ openTill, world }) => {
  const { grants } = world.cloud.state;
  const anna = grants.get('anna-porto')!;
  grants.delete(anna.id);
  const permissions = [...anna.permissions, 'tillAccount.add' as const];
  grants.put({ ...anna, id: 'anna-boccadasse', locationId: 'boccadasse', permissions });

  const till = await openTill();
  await till.signIn('marta');
  await till.chooseTill('Cassa bar');
  till.network = 'off';
  await till.restart();
  await till.button('Solo interventi').click();
  await till.button('Vai a interventi').waitFor();

  till.network = 'on';
  await till.button(/^Account: /).click();
  await till.page.getByRole('menuitem', { name: 'Aggiungi account' }).click();
  await till.signIn('anna');
  await till.button(/^Account: Anna/).waitFor();
  await till.text('Boccadasse').waitFor();
  await till.button('Vai a interventi').waitFor();

  await till.button(/^Account: /).click();
  await till.page.getByRole('menuitem', { name: 'Cambia account' }).click();
  await till.button(/^Marta /).click();
  await till.button('Apri la cassa').click();
  await till.button('Vai al banco').waitFor();
});

it('leads somebody with tasks only to their day, also without a network', async ({ openTill }) => {
  const phone = await openTill(390, 800);
  await phone.signIn('piero');
  await phone.button('Vai al mansionario').click();
  await phone.button('1. Controllo del furgone').waitFor();
  phone.network = 'off';
  await phone.button('1. Controllo del furgone').click();
  await phone.text('Luci in ordine?').waitFor();
  await phone.text(/^Senza rete/).waitFor();
  phone.network = 'on';
  await phone.text(/^Senza rete/).waitFor({ state: 'detached' });
});

it('tells a technician whom they work for, also when the app was opened in a cellar', async ({ openTill }) => {
  const phone = await openTill(390, 800);
  await phone.signIn('bruno');
  await phone.button('Vai a interventi').click();
  await phone.text('Bar Sport').waitFor();
  phone.network = 'off';
  await phone.restart();
  await phone.button('Vai a interventi').click();
  await phone.text('Bar Sport').waitFor();
});

it('leads from a notification to the work at another location', async ({ openTill, world }) => {
  const { grants, staffMembers, works } = world.cloud.state;
  const elsewhere = { locationId: 'boccadasse' };
  grants.put({ ...grants.get('bruno-porto')!, ...elsewhere, id: 'bruno-boccadasse' });
  staffMembers.put({ ...staffMembers.get('dip-bruno')!, ...elsewhere, id: 'dip-bruno-2' });
  const work = { ...works.get('int-montaggio')!, ...elsewhere, id: 'int-lontano', title: 'Cambio della spina' };
  works.put({ ...work, assignedStaffIds: ['dip-bruno-2'] });

  const phone = await openTill(390, 800);
  await phone.signIn('bruno');
  await phone.button('Porto Antico').click();
  await phone.button('Vai a interventi').waitFor();
  const notice = encodeURIComponent(JSON.stringify({ ...elsewhere, workId: work.id }));
  await phone.page.evaluate((hash) => void (location.hash = hash), `#notice=${notice}`);
  await phone.text('Questa notifica è della sede Boccadasse.').waitFor();
  await phone.button('Vai a Boccadasse').click();
  await phone.text('Cambio della spina').waitFor();
});

it('leaves somebody at what they write about a work that is given to somebody else', async ({ openTill, world }) => {
  const { works } = world.cloud.state;
  const late = works.get('int-scaduto')!;
  works.put({ ...late, title: 'Ritiro del frigo', assignedStaffIds: ['dip-bruno'] });
  const phone = await openTill(390, 800);
  await phone.signIn('bruno');
  await phone.button('Vai a interventi').click();
  await phone.button('Ritiro del frigo').click();
  await phone.button('Altro').click();
  await phone.button('Proroga').click();
  const note = phone.page.getByRole('textbox', { name: 'Nota' }).last();
  await note.fill('Manca il pezzo');

  works.put({ ...works.get(late.id)!, assignedStaffIds: ['dip-irene'] });
  const pulled = phone.page.waitForResponse((response) =>
    Boolean(response.request().postData()?.includes('FieldWorks')),
  );
  await phone.comeBack();
  await pulled;
  await phone.page.waitForTimeout(500);
  expect(await note.inputValue()).toBe('Manca il pezzo');
  await phone.button('Annulla').click();
  await phone.text(/non è più tuo\.$/).waitFor();
});

it('lets nobody tap on a job that has just moved under their finger', async ({ openTill, world }) => {
  const { works } = world.cloud.state;
  const phone = await openTill(390, 800);
  await phone.signIn('piero');
  await phone.button('Vai al mansionario').click();
  await phone.button('1. Controllo del furgone').waitFor();
  const moved = phone.page.evaluate(
    () =>
      new Promise<string>((resolve) => {
        const look = () => {
          const job = document.querySelector('[aria-label="2. Controllo del furgone"]');
          if (job) resolve(getComputedStyle(job).pointerEvents);
        };
        new MutationObserver(look).observe(document.body, { subtree: true, childList: true, attributes: true });
      }),
  );

  const job = [...works].find(({ title }) => title === 'Controllo del furgone')!;
  const plannedStartAt = new Date(Date.parse(job.plannedStartAt!) - 60_000).toISOString();
  works.put({ ...job, id: 'prima', title: 'Spesa al mercato', plannedStartAt });
  await phone.comeBack();
  expect(await moved).toBe('none');
  await phone.button('2. Controllo del furgone').click();
  await phone.text('Luci in ordine?').waitFor();
});
