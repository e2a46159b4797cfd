import type { World } from '../dev/world';
import type { PermissionKey } from '../src/domain/permission-keys';
import { it } from './till-page';

it('makes an empty device a till, which opens by itself from then on', async ({ openTill }) => {
  const till = await openTill();
  await till.signIn('marta');
  await till.text('Scegli la cassa').waitFor();
  await till.restart();
  await till.chooseTill();

  for (const network of ['on', 'off', 'silent'] as const) {
    till.network = network;
    await till.restart();
    await till.button('Apri il menu').click();
    await till.text('Cambia cassa o sede').waitFor({ timeout: 5000 });
  }
});

/** The back office says anew what Sara may do. */
function allow({ cloud: { state } }: World, ...permissions: PermissionKey[]): void {
  for (const grant of state.grants.where('userId', 'sara')) state.grants.put({ ...grant, permissions });
}

it('takes somebody without till rights to their own work, and to a till once they may use one', async ({
  openTill,
  world,
}) => {
  const till = await openTill(360, 740);
  allow(world, 'customer.read');
  await till.signIn('sara');
  await till.button('Porto Antico').click();
  await till.text('Nessuna sezione disponibile per il tuo profilo').waitFor();
  allow(world, 'customer.read', 'till.customers');
  await till.comeBack();
  await till.button('Apri il menu').waitFor();

  till.network = 'off';
  await till.restart();
  await till.text('Serve la rete').waitFor();
  till.network = 'on';
  await till.button('Riprova').click();
  await till.button('Boccadasse').click();
  await till.button('Apri il menu').waitFor();

  allow(world, 'device.read', 'order.read', 'order.write', 'till.floor');
  await till.comeBack();
  await till.text('Scegli la cassa').waitFor();
});

it('forgets everything when the last one leaves, and can be a till again', async ({ openTill }) => {
  const till = await openTill();
  await till.start();
  await till.button(/^Account: /).click();
  await till.page.getByRole('menuitem', { name: 'Esci dal mio account' }).click();
  await till.button('Esci e cancella').click();
  await till.signIn('marta');
  await till.chooseTill('Cassa bar');
  await till.restart();
  await till.button('Apri la cassa').click();
  await till.button('Apri il menu').waitFor();
});
