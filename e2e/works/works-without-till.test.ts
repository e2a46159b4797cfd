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
