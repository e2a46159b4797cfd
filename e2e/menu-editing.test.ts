/*
 * Edits the menu on one till while a phone sells from the same category. A dish is taken out,
 * another is created over a broken connection, dragged to the front and followed by a new category
 * and a new price. Changes are awaited on the phone or in the cloud's state, so the test shows
 * that they left the till. Numbered pictures record the way, and a failure adds one of both
 * screens.
 */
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
  // Reads the cloud's products anew at every call, so it also finds what was created after this
  // line.
  const called = (name: string) => [...products].filter((product) => product.name === name);
  const till = await openTill();
  const phone = await openTill(390, 800);
  await Promise.all([till.start(), phone.signIn('marta')]);
  await phone.chooseTill('Cassa bar');
  for (const one of [till, phone]) {
    await one.button('Vai al banco').click();
    await one.button('Secondi').click();
  }
  // Has to happen while the dish is still on the menu; a moment later the till takes it out.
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
    // A browser sends a call again by itself when its line breaks.
    for (let times = 0; times < 10; times++) world.faults.next({ kind: 'lost' }, 'PosQuickCreateProduct');
    await till.button('Salva prodotto').click();
    // The failed save must be visible before the faults are stopped, or a repeated call could slip
    // through and the second save would test nothing.
    await till.text('Failed to fetch').waitFor();
    await shoot(till, '5-lost');
    // Losses left over from the ten would otherwise hit the next save too.
    world.faults.stop();
    // Holds the price back for 3 seconds, while the phone already looks for the new dish.
    world.faults.next({ kind: 'late', ms: 3000 }, 'PosSetProductPrice');
    await till.button('Salva prodotto').click();
    await phone.button(/^Ombrina del giorno/).click();
    await shoot(till, '6-saved');
    // Saved twice from the same card, yet there is one product: the second try must not create
    // another.
    expect(called('Ombrina del giorno')).toHaveLength(1);

    // The dish of the day comes first.
    await till.text('Tocca un prodotto per modificarlo').waitFor();
    // A point near the upper right corner of a tile: at x 100, y 200 and width 150 it is 232, 218.
    // A tile that isn't visible has no box, and this throws.
    const cornerOf = async (name: RegExp) => {
      const { x, y, width } = (await till.button(name).boundingBox())!;
      return [x + width - 18, y + 18] as const;
    };
    const { mouse } = till.page;
    await mouse.move(...(await cornerOf(/^Ombrina del giorno/)));
    await mouse.down();
    // Held still for a moment before moving, so that the press can be told from a quick swipe.
    await till.page.waitForTimeout(200);
    await mouse.move(...(await cornerOf(/^Orata al sale/)), { steps: 5 });
    // Measured after the move before it, as the tiles may have made room by then.
    await mouse.move(...(await cornerOf(/^Fritto misto/)), { steps: 5 });
    await shoot(till, '7-dragged');
    await mouse.up();
    await shoot(till, '8-dropped');
    // The order is kept as a list of ids in the category, so being first on the screen means index
    // 0 there.
    await expect.poll(() => world.cloud.state.categories.get('secondi-pesce')!.productIds[0]).toBe(called('Ombrina del giorno')[0]!.id);

    await till.button('Nuova categoria').click();
    await till.page.getByLabel('Nome', { exact: true }).fill('Oggi');
    // Leaves the new category without saving, which brings up the question answered below.
    await till.button('Dolci').click();
    await shoot(till, '9-unsaved');
    await till.button('Salva ed esci').click();
    await phone.button('Dolci').click();
    await till.button(/^Tiramisù/).click();
    await till.page.getByLabel('Prezzo sala').fill('6,50');
    await till.button('Dove esce la comanda').click();
    await till.button('Bar: Secondario').click();
    await shoot(till, '10-ticket');
    await till.button('Fatto').click();
    await till.button('Salva prodotto').click();
    // Name and price together show that the phone has the saved price and not just the dish.
    await phone.button(/^Tiramisù € 6,50/).waitFor();
    await till.button('Fine modifica').click();
    await shoot(till, '11-ended');

    await hold(phone, /^Tiramisù/);
    await shoot(phone, '12-phone');
    await phone.button('Annulla').click();
    await shoot(phone, '13-phone');
    await hold(phone, /^Dolci/);
    await shoot(phone, '14-phone');
  } catch (error) {
    // Pictures of both tills come before the error is passed on, since the cause may be on either
    // of them.
    await shoot(till, 'failed');
    await shoot(phone, 'failed-phone');
    throw error;
  }
});
