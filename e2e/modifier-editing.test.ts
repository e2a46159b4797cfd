import { expect } from 'vitest';
import { it } from './till-page';
import type { TillPage } from './till-page';

async function shoot(till: TillPage, name: string): Promise<void> {
  await till.page.waitForTimeout(400);
  await till.page.screenshot({ path: `/tmp/mod-shots/${name}.png` });
}

async function openModifiers(till: TillPage): Promise<void> {
  await till.button('Dolci').click();
  await till.button(/^Tiramisù/).click({ delay: 700 });
  await till.button('Annulla').click();
  await till.page.getByRole('tab', { name: 'Modificatori' }).click();
}

async function choose(till: TillPage, name: RegExp): Promise<void> {
  await till.page.getByLabel('Cerca', { exact: true }).last().fill(name.source.slice(1, 6));
  await till.button(name).click();
}

it(
  'offers new choices with a dish on every till, whatever becomes of the answers',
  { timeout: 300_000 },
  async ({ openTill, world }) => {
    const called = (name: string) => [...world.cloud.state.modifierGroups].filter((group) => group.name === name);
    const till = await openTill();
    const phone = await openTill(390, 800);
    await Promise.all([till.start(), phone.signIn('marta')]);
    await phone.chooseTill('Cassa bar');
    for (const one of [till, phone]) await one.button('Vai al banco').click();
    try {
      await openModifiers(till);
      await till.button('Nuovo gruppo').waitFor();
      await shoot(till, '1-tab');
      await till.button(/^Aggiunte/).click();
      await shoot(till, '2-group');
      await till.button('Nuovo gruppo').click();
      await till.page.getByLabel('Nome', { exact: true }).fill('Sopra il dolce');
      await shoot(till, '3-new');
      await till.button('Aggiungi dove vale').click();
      await shoot(till, '4-places');
      await till.button('Un piatto').click();
      await choose(till, /^Tiramisù/);
      await till.button('Aggiungi opzione').click();
      await shoot(till, '5-options');
      await choose(till, /^Cioccolato/);
      await till.button('Aggiungi opzione').click();
      await choose(till, /^Caramello/);
      await shoot(till, '6-chosen');

      // A browser sends a call again by itself when its line breaks.
      for (let times = 0; times < 10; times++) world.faults.next({ kind: 'lost' }, 'PosCreateModifierOption');
      await till.button('Salva gruppo').click();
      await till.text('Failed to fetch').waitFor();
      await shoot(till, '7-lost');
      world.faults.stop();
      await till.button('Salva gruppo').click();
      await till.text('Tocca un gruppo per modificarlo').waitFor();
      expect(called('Sopra il dolce').map(({ options }) => options.map(({ name }) => name))).toEqual([
        ['Cioccolato', 'Caramello'],
      ]);
      await phone.button('Dolci').click();
      await expect
        .poll(async () => {
          await phone.button(/^Tiramisù/).click();
          return 1;
        })
        .toBe(1);
      await shoot(phone, '8-phone-sells');

      await phone.page.reload();
      await phone.button('Vai al banco').click();
      await openModifiers(phone);
      await shoot(phone, '9-phone-tab');
      await phone.button(/^Aggiunte/).click();
      await shoot(phone, '10-phone-group');
      await phone.button('Aggiungi opzione').click();
      await shoot(phone, '11-phone-pick');
      await phone.button('Annulla').click();
      await phone.button('Elimina gruppo').click();
      await shoot(phone, '12-phone-delete');
    } catch (error) {
      await shoot(till, 'failed');
      await shoot(phone, 'failed-phone');
      throw error;
    }
  },
);
