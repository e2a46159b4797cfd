import { expect } from 'vitest';
import { it } from './till-page';
import type { TillPage } from './till-page';

/** Too long for a tap. */
const hold = (till: TillPage, name: RegExp) => till.button(name).click({ delay: 700 });

async function shoot(till: TillPage, name: string): Promise<void> {
  await till.page.waitForTimeout(400);
  await till.page.screenshot({ path: `/tmp/menu-shots/${name}.png` });
}

it('changes the menu of the evening while another till sells from it', { timeout: 300_000 }, async ({ openTill, world }) => {
  const { products } = world.cloud.state;
  const called = (name: string) => [...products].filter((product) => product.name === name);
  const till = await openTill();
  const phone = await openTill(390, 800);
  await Promise.all([till.start(), phone.signIn('marta')]);
  await phone.chooseTill('Cassa bar');
  for (const one of [till, phone]) {
    await one.button('Vai al banco').click();
    await one.button('Secondi').click();
  }
  await phone.button(/^Branzino alla ligure/).click();
  try {
    await shoot(till, '1-browse');
    await hold(till, /^Branzino alla ligure/);
    await till.text('Modifica menu').waitFor();
    await shoot(till, '2-card');
    await till.button('Togli da Pesce').click();
    await till.button('Togli').click();
    await phone.button(/^Branzino alla ligure/).waitFor({ state: 'detached' });
    await shoot(till, '3-taken-out');

    await till.button('Nuovo prodotto in Pesce').click();
    await till.page.getByLabel('Nome', { exact: true }).fill('Ombrina del giorno');
    await till.page.getByLabel('Prezzo sala').fill('21,50');
    await shoot(till, '4-new');
    world.faults.next({ kind: 'lost' }, 'PosQuickCreateProduct');
    world.faults.next({ kind: 'lost' }, 'PosQuickCreateProduct');
    await till.button('Salva prodotto').click();
    await shoot(till, '5-lost');
    world.faults.stop();
    world.faults.next({ kind: 'late', ms: 3000 }, 'PosSetProductPrice');
    await till.button('Salva prodotto').click();
    await phone.button(/^Ombrina del giorno/).click();
    await shoot(till, '6-saved');
    await shoot(phone, '6-phone');
    expect(called('Ombrina del giorno')).toHaveLength(1);
  } catch (error) {
    await shoot(till, 'failed');
    await shoot(phone, 'failed-phone');
    throw error;
  }
});
