import { expect } from 'vitest';
import { BACK_OFFICE_PORT } from '../../dev/cloud/addresses';
import type { World } from '../../dev/world';
import { it } from '../till-page';

const BACK_OFFICE = `http://localhost:${BACK_OFFICE_PORT}`;

/** Marta goes out herself today, to a customer with a contract. */
function sendMarta({ cloud: { state } }: World): void {
  const [staffId, work] = ['dip-marta', state.works.get('int-in-due')!];
  state.staffMembers.put({ ...state.staffMembers.get('dip-bruno')!, id: staffId, userId: 'marta' });
  state.works.put({ ...work, assignedStaffIds: [staffId], contractId: 'contratto-circolo' });
}

const tapped = (locationId: string) =>
  `#notice=${encodeURIComponent(JSON.stringify({ locationId, workId: 'int-in-due' }))}`;

it('leads from a notification to the work, and on to its page in the back office', async ({ openTill, world }) => {
  sendMarta(world);
  const till = await openTill(390, 800);
  await till.device.route(`${BACK_OFFICE}/**`, (route) =>
    route.continue({ url: route.request().url().replace(BACK_OFFICE, world.backOffice.url) }),
  );
  await till.start();
  await till.page.evaluate((hash) => void (location.hash = hash), tapped('porto'));
  await till.text('Cambio del banco').waitFor();

  const office = till.page.frameLocator('iframe');
  const isMarta = () => office.getByText('Accesso di marta@levante.test').waitFor();
  const tokens = async () => (await till.device.cookies()).filter(({ name }) => name.endsWith('auth.idToken')).length;
  await till.button('Contratto').click();
  await isMarta();
  await office.getByText('/b/levante/l/porto/work/contracts/contratto-circolo?edit=1&mode=app').waitFor();
  expect(await tokens()).toBe(1);
  await office.getByRole('button', { name: 'Accesso scaduto' }).click();
  await isMarta();
  await office.getByRole('button', { name: 'Salva', exact: true }).click();
  await till.text('Contratto salvato').waitFor();
  await expect.poll(tokens).toBe(0);

  await till.device.route(`${BACK_OFFICE}/**`, (route) => route.abort());
  await till.button('Contratto').click();
  await till.text(/^La pagina non si è aperta/).waitFor();
  await till.button('Chiudi').click();
  await till.text('Cambio del banco').waitFor();

  // A tap that starts the till is followed once that has opened, at its own location.
  await till.page.goto('about:blank');
  await till.page.goto(`/${tapped('boccadasse')}`);
  await till.text('Notifica di un’altra sede').waitFor();
  await till.button('Chiudi').click();
  await till.text('Calendario').waitFor();
  expect(await till.button('Contratto').count()).toBe(0);
});
