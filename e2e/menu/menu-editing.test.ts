/*
 * Checks menu editing under bad connections. The first test changes a category on one till while a
 * phone sells from it, with calls that get lost, come late or cross a change made elsewhere. The
 * second one opens a product while its prices can't be read and saves what was typed once they
 * can. Faults are queued by the name of the operation before the tap that triggers it, and stopped
 * before the step that has to succeed. Results are read on the phone or in the cloud's state.
 */
import { expect } from 'vitest';
import { it, type TillPage } from '../till-page';

/** Too long for a tap. */
const hold = (till: TillPage, name: RegExp) => till.button(name).click({ delay: 700 });

/** By the grip in its upper right corner. */
async function drag(till: TillPage, product: RegExp, to: RegExp): Promise<void> {
  const { mouse } = till.page;
  const gripOf = async (name: RegExp) => {
    // At x 100, y 200 and width 150 the grip is taken to be at 236, 220. An invisible tile has no
    // box, which ends the test here.
    const { x, y, width } = (await till.button(name).boundingBox())!;
    return [x + width - 14, y + 20] as const;
  };
  // Measured before anything is picked up, so the goal is where the other tile stood at rest, even
  // if tiles move during the drag.
  const end = await gripOf(to);
  await mouse.move(...(await gripOf(product)));
  await mouse.down();
  await till.page.waitForTimeout(200);
  // Several steps, because a single jump would give the till no movement between the two tiles to
  // follow.
  await mouse.move(...end, { steps: 8 });
  await mouse.up();
}

it(
  'changes the menu of the evening while another till sells from it',
  { timeout: 180_000 },
  async ({ openTill, world }) => {
    const { products, categories } = world.cloud.state;
    const till = await openTill();
    const phone = await openTill(390, 800);
    await Promise.all([till.start(), phone.signIn('marta')]);
    await phone.chooseTill('Cassa bar');
    // Both show the same category, so what the till changes there can be seen on the phone.
    for (const one of [till, phone]) {
      await one.button('Vai al banco').click();
      await one.button('Secondi').click();
    }
    await phone.button(/^Branzino alla ligure/).click();

    await hold(till, /^Branzino alla ligure/);
    await till.button('Togli da Pesce').click();
    await till.button('Togli').click();
    await phone.button(/^Branzino alla ligure/).waitFor({ state: 'detached' });

    const type = (field: string, text: string) => till.page.getByLabel(field, { exact: true }).fill(text);
    await till.button('Nuovo prodotto in Pesce').click();
    await type('Nome', 'Ombrina del giorno');
    await type('Prezzo sala', '21,50');
    // A browser sends a call again by itself when its line breaks, on a busy machine more than ten times.
    for (let times = 0; times < 100; times++) world.faults.next({ kind: 'lost' }, 'PosQuickCreateProduct');
    await till.button('Salva prodotto').click();
    await till.text('Controlla la connessione e riprova.').waitFor();
    // Ends the losses that the browser's own repeats haven't used up, or the second save would
    // fail like the first.
    world.faults.stop();
    world.faults.next({ kind: 'late', ms: 2000 }, 'PosSetProductPrice');
    await till.button('Salva prodotto').click();
    // The tile is looked for with its price, which comes 2 seconds late, so this tap also waits
    // for that.
    await phone.button('Ombrina del giorno € 21,50').click();
    await till.text('Tocca un prodotto per modificarlo').waitFor();
    const created = [...products].filter(({ name }) => name === 'Ombrina del giorno');
    // The lost tries and the successful one together may leave one dish of this name.
    expect(created).toHaveLength(1);

    // The till hears of its own changes late, and the next tile is dragged before that.
    for (let times = 0; times < 12; times++) world.faults.next({ kind: 'late', ms: 1500 }, 'PosCatalog');
    // The dishes in the order they should stand, newest first. It is both the source of the next
    // goal and the expected result.
    const inFront: string[] = [];
    for (const dish of ['Ombrina del giorno', 'Orata al sale', 'Buridda di seppie']) {
      // Added before the drag, so index 1 is the dish in front until now. The first round has none
      // and aims at Fritto misto, the second aims at Ombrina del giorno and the third at Orata al
      // sale.
      inFront.unshift(dish);
      await drag(till, new RegExp(`^${dish}`), new RegExp(`^${inFront[1] ?? 'Fritto misto'}`));
      const names = () => categories.get('secondi-pesce')!.productIds.map((id) => products.get(id)!.name);
      // Compares just the dishes moved so far, 1, then 2, then 3, and leaves the rest of the
      // category open.
      await expect.poll(() => names().slice(0, inFront.length)).toEqual(inFront);
      // Shorter than the 1500 ms by which the catalogue is late; a longer pause would let the till
      // catch up before the next drag.
      await till.page.waitForTimeout(900);
    }
    world.faults.stop();

    await till.button('Nuova categoria').click();
    await type('Nome', 'Oggi');
    await till.button(/^Account: /).click();
    await till.page.getByRole('menuitem', { name: 'Cambia account' }).click();
    // Changing the account must not drop the unsaved category. Annulla stays on the card, and the
    // tap on Dolci then has to ask again.
    await till.text('La scheda ha modifiche che non hai salvato.').waitFor();
    await till.button('Annulla').click();
    await till.button('Dolci').click();
    await till.button('Salva ed esci').click();
    await till.button(/^Tiramisù/).click();
    await type('Prezzo sala', '6,50');
    // The office gives it another name while the card is open.
    products.put({ ...products.get('tiramisu')!, name: 'Tiramisù della casa' });
    // The price typed before is still unsaved. The open card has to take over the new name in the
    // field nobody touched.
    await expect.poll(() => till.page.getByLabel('Nome', { exact: true }).inputValue()).toBe('Tiramisù della casa');
    await till.button('Salva prodotto').click();
    await phone.button('Dolci').click();
    // Holds both changes: the name from the office and the price from the till, neither
    // overwritten by the other.
    await phone.button('Tiramisù della casa € 6,50').waitFor();
    // The category was asked about twice but saved once.
    expect([...categories].filter(({ name }) => name === 'Oggi')).toHaveLength(1);
    await till.button('Fine modifica').click();
    await till.button('Contanti').waitFor();

    await hold(phone, /^Dolci/);
    await phone.button('Prezzo decrescente').click();
    await phone.button('Fine modifica').waitFor();
    await hold(phone, /^Dolci/);
    await phone.button('Annulla').click();
    // After cancelling, a plain tap instead of a long one has to bring the question of the sorting
    // order.
    await phone.button(/^Dolci/).click();
    await phone.text('Ordina i prodotti per').waitFor();
  },
);

it('saves what was typed once the prices can be read again', async ({ openTill, world: { cloud, faults } }) => {
  const till = await openTill();
  await till.start();
  await till.button('Vai al banco').click();
  await till.button('Dolci').click();
  // A line that breaks is tried again by itself; what the cloud refuses waits for somebody.
  for (let times = 0; times < 100; times++) {
    // Queued before the card opens, as opening it reads the prices. There are plenty, so that
    // further tries are refused too.
    faults.next({ kind: 'refused', code: 'INTERNAL' }, 'PosLocationSalesChannels');
  }
  await hold(till, /^Canestrelli/);
  // Typed while the price list is missing; this is the text that has to survive until the end.
  await till.page.getByLabel('Nome', { exact: true }).fill('Canestrelli di Torriglia');
  await till.text('Listino non letto.').waitFor();
  faults.stop();
  // Makes the price arrive 2 seconds after the retry, which leaves time to bring up the question
  // before it.
  faults.next({ kind: 'late', ms: 2000 }, 'PosProductPrice');
  await till.button('Riprova').click();

  // Asked before the price has come, the question lets it be saved as soon as it is there.
  await till.button(/^Tiramisù/).click();
  await till.text('La scheda ha modifiche che non hai salvato.').waitFor();
  // Longer than those 2 seconds, so the price comes in while the question is open.
  await till.page.waitForTimeout(2500);
  await till.button('Salva ed esci').click();
  // Read from the cloud, since the till would show the typed name even if it had not been saved.
  await expect.poll(() => cloud.state.products.get('canestrelli')!.name).toBe('Canestrelli di Torriglia');
});
