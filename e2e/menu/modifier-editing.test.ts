import type { Locator } from 'playwright-core';
import { expect } from 'vitest';
import { it, type TillPage } from '../till-page';

async function openModifiers(till: TillPage): Promise<void> {
  await till.button('Dolci').click();
  await till.button(/^Tiramisù/).click({ delay: 700 });
  await till.button('Annulla').click();
  await till.page.getByRole('tab', { name: 'Modificatori' }).click();
}

async function find(till: TillPage, name: string): Promise<void> {
  await till.page.getByLabel('Cerca', { exact: true }).last().fill(name.toLowerCase());
  await till.button(new RegExp(`^${name}`)).click();
}

const appears = (wanted: Locator): Promise<boolean> =>
  wanted.waitFor({ timeout: 1000 }).then(
    () => true,
    () => false,
  );

it('offers new choices with a dish on every till, whatever becomes of the answers', async ({ openTill, world }) => {
  const { faults, cloud } = world;
  const optionsOf = (name: string) =>
    [...cloud.state.modifierGroups]
      .filter((group) => group.name === name)
      .map(({ options }) => options.map((option) => option.name));
  const nameField = () => till.page.getByLabel('Nome', { exact: true });

  const till = await openTill();
  const phone = await openTill(390, 800);
  await Promise.all([till.start(), phone.signIn('marta')]);
  await phone.chooseTill('Cassa bar');
  for (const one of [till, phone]) await one.button('Vai al banco').click();

  await openModifiers(till);
  await till.button('Nuovo gruppo').click();
  await nameField().fill('Sopra il dolce');
  await till.button('Minimo: più').click();
  await till.button('Aggiungi dove vale').click();
  await till.button('Un piatto').click();
  await find(till, 'Tiramisù');
  for (const topping of ['Cioccolato', 'Caramello']) {
    await till.button('Aggiungi opzione').click();
    await find(till, topping);
  }
  // A browser sends a call again by itself when its line breaks, on a busy machine more than ten times.
  for (let times = 0; times < 100; times++) faults.next({ kind: 'lost' }, 'PosCreateModifierOption');
  await till.button('Salva gruppo').click();
  await till.text('Controlla la connessione e riprova.').waitFor();
  faults.stop();
  await till.button('Salva gruppo').click();
  await till.text('Tocca un gruppo per modificarlo').waitFor();
  expect(optionsOf('Sopra il dolce')).toEqual([['Cioccolato', 'Caramello']]);

  await phone.button('Dolci').click();
  // What is open stays as it was, and the last choice reaches the phone a moment after the first.
  await expect
    .poll(async () => {
      await phone.button(/^Tiramisù/).click();
      if (await appears(phone.button('Caramello'))) return true;
      if (await phone.text('Gestisci modificatori').isVisible()) await phone.button('Annulla').click();
      return false;
    })
    .toBe(true);
  await phone.button('Caramello').click();
  await phone.button(/^Salva/).click();
  await phone.text('Caramello').waitFor();

  // An answer that comes when another group is open leaves that one alone.
  await till.button(/^Sopra il dolce/).click();
  await nameField().fill('Sul dolce');
  faults.next({ kind: 'late', ms: 1500 }, 'PosUpdateModifierGroup');
  await till.button('Salva gruppo').click();
  await till.button('Annulla').click();
  await till.button(/^Gusti/).click();
  await nameField().fill('Palline');
  await till.button(/^Sul dolce/).waitFor();
  expect(await nameField().inputValue()).toBe('Palline');

  // What was refused half way is told in the list.
  await till.button('Aggiungi opzione').click();
  await find(till, 'Caramello');
  faults.next({ kind: 'refused', code: 'BAD_REQUEST' }, 'PosCreateModifierOption');
  await till.button('Salva gruppo').click();
  await till.button('Chiudi avviso').click();
  await till.button(/^Palline 6 opzioni/).waitFor();
});
