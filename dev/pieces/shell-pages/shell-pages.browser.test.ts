import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import type { NavState } from '../../../src/ui/routes/nav-state';
import { startPieces } from '../start-pieces';
import type { Host } from './page';

/** What the page offers to the functions that run in it. */
declare const host: Host;

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

async function open(query = '', hasTouch = false): Promise<void> {
  page = await pieces.open(`shell-pages${query}`, { hasTouch });
  await button('Apri il menu').waitFor();
}

const button = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true }).first();
const text = (words: string) => page.getByText(words, { exact: true }).filter({ visible: true });

async function chooseFromMenu(voice: string): Promise<void> {
  await button('Apri il menu').click();
  await page.waitForTimeout(350);
  await button(voice).click();
  await page.waitForTimeout(350);
}

/** The pages of the stack, the one in front last. */
async function pages(): Promise<string> {
  const root = await page.evaluate(() => host.navigation.getRootState() as NavState);
  const nameOf = ({ name, state }: NavState['routes'][number]) => (state ? state.routes[state.index!]!.name : name);
  return root.routes[0]!.state!.routes.map(nameOf).join(' ');
}

async function twice(name: string): Promise<void> {
  const { x, y, width, height } = (await button(name).boundingBox())!;
  for (const _ of 'ab') {
    await page.mouse.click(x + width / 2, y + height / 2);
    await page.waitForTimeout(80);
  }
  await page.waitForTimeout(350);
}

it('opens one page for a hasty double tap, and closes one', async () => {
  await open();
  await chooseFromMenu('Ordini');
  await twice('Riepilogo');
  expect(await pages()).toBe('Home Orders OrderSummary');
  await twice('Indietro');
  expect(await pages()).toBe('Home Orders');
  expect(await button('Chiudi il menu').count()).toBe(0);
});

it('opens the menu for a finger too, and leaves it open', async () => {
  await open('', true);
  await button('Apri il menu').tap();
  await page.waitForTimeout(350);
  await button('Ordini').tap();
  await expect.poll(pages).toBe('Home Orders');
});

it('opens the menu from the keyboard, and keeps the Tab key off the page that it covers', async () => {
  await open();
  await button('Apri il menu').press('Enter');
  await page.waitForTimeout(350);
  const reached: (string | null)[] = [];
  for (let step = 0; step < 30; step++) {
    await page.keyboard.press('Tab');
    reached.push(await page.evaluate(() => document.activeElement!.getAttribute('aria-label')));
  }
  expect(reached.slice(0, 2)).toEqual(['Chiudi il menu', 'Home']);
  expect(reached).not.toContain('Vai alla sala');
  await page.keyboard.press('Escape');
  await button('Vai alla sala').press('Enter');
  await expect.poll(pages).toBe('Home Floor');
});

it('goes from floor to register and back without starting either of them again', async () => {
  await open();
  await chooseFromMenu('Sala');
  await text('Cassa 1 · Osteria del Porto Antico').waitFor();
  // The menu is out of sight, but a finger may pull it out.
  await expect.poll(() => page.locator('[aria-pressed=true]').getAttribute('aria-label')).toBe('Sala');
  await button('Toccato 0').click();
  await button('Tavolo 12').click();
  await text('4 coperti · Sala interna').waitFor();
  await button('Toccato 0').click();
  await button('Indietro').click();
  await button('Toccato 1').waitFor();
  await button('Tavolo 12').click();
  await expect.poll(pages).toBe('Home Register');
  await button('Toccato 1').waitFor();
});

it('cuts what stands beside the name of a table before the name', async () => {
  await open();
  await page.setViewportSize({ width: 640, height: 800 });
  await chooseFromMenu('Sala');
  await button('Tavolo 12').click();
  const missing = await page.getByRole('heading', { name: 'Tavolo 12 terrazza sul mare' }).evaluate((heading) => {
    const letters = document.createRange();
    letters.selectNodeContents(heading);
    return letters.getBoundingClientRect().width - heading.getBoundingClientRect().width;
  });
  expect(missing).toBeLessThanOrEqual(0);
});

it('opens the counter once, on its newest order, above whatever was there', async () => {
  await open();
  await page.evaluate(() => {
    host.addCounterOrder('first', '2026-12-19T20:00:00.000Z');
    host.addCounterOrder('second', '2026-12-19T20:01:00.000Z');
  });
  await chooseFromMenu('Clienti');
  await chooseFromMenu('Banco');
  expect(await pages()).toBe('Home Customers Register');
  await page.getByText('"orderId":"second"').waitFor();
  await page.evaluate(() => host.navigation.dispatch({ type: 'OPEN_DRAWER' }));
  await page.waitForTimeout(350);
  await button('Banco').click();
  expect(await pages()).toBe('Home Customers Register');
  await button('Indietro').click();
  await expect.poll(pages).toBe('Home Customers');
});

it('starts again from its first page for the next person', async () => {
  await open();
  await chooseFromMenu('Ordini');
  await button('Riepilogo').click();
  await page.evaluate(() => host.startAfresh());
  await text('Home').waitFor();
  expect(await pages()).toBe('Home');
  await chooseFromMenu('Ordini');
  expect(await pages()).toBe('Home Orders');
});

it('shows one customer card, however the operator got there', async () => {
  await open();
  await chooseFromMenu('Clienti');
  await button('Cliente').click();
  await button('Riepilogo').click();
  await button('Toccato 0').click();
  await button('Cliente').click();
  await page.getByText('"customerId":"c1"').waitFor();
  expect(await pages()).toBe('Home Customers Customer');
});

it.each([
  { from: 10, right: 80, down: 0, goesBack: true },
  { from: 10, right: 79, down: 0, goesBack: false },
  { from: 40, right: 200, down: 0, goesBack: false },
  { from: 10, right: 200, down: 300, goesBack: false },
])('goes back for a swipe from $from, $right right and $down down: $goesBack', async (swipe) => {
  await open();
  await chooseFromMenu('Ordini');
  await button('Riepilogo').click();
  await page.mouse.move(swipe.from, 400);
  await page.mouse.down();
  await page.mouse.move(swipe.from + swipe.right, 400 + swipe.down, { steps: 20 });
  await page.mouse.up();
  await page.waitForTimeout(100);
  expect(await pages()).toBe(swipe.goesBack ? 'Home Orders' : 'Home Orders OrderSummary');
});

it('holds back every way out of a page with unsaved input, and lets the chosen one go on', async () => {
  await open();
  await chooseFromMenu('Ordini');
  await button('Mansione').click();
  await text('Nuova mansione').waitFor();
  await page.getByLabel('Titolo').fill('Pulire la cappa');
  await button('Indietro').click();
  await button('Continua').click();
  expect(await pages()).toBe('Home Orders WorkCreate');
  await page.evaluate(() => host.navigation.dispatch({ type: 'OPEN_DRAWER' }));
  await page.waitForTimeout(350);
  await button('Clienti').click();
  await button('Esci').click();
  await expect.poll(pages).toBe('Home Customers');
});

it.each([
  { permission: 'order.read', label: 'Torna alla sala', leadsTo: 'Home Floor' },
  { permission: 'none', label: 'Torna alla Home', leadsTo: 'Home' },
])('a page that fails leads with $permission to $leadsTo', async ({ permission, label, leadsTo }) => {
  await open();
  await chooseFromMenu('Ordini');
  await page.evaluate((kept) => {
    host.db!.run(`DELETE FROM catalog_entity WHERE kind = 'permission' AND id <> ?`, [kept]);
  }, permission);
  await button('Rompi').click();
  await text('Ordini: qualcosa non ha funzionato').waitFor();
  await button(label).click();
  await expect.poll(pages).toBe(leadsTo);
});

describe('leaving', () => {
  const exits = () => page.evaluate(() => host.exits);

  it('a till waits for somebody who may', async () => {
    await open();
    await chooseFromMenu('Cambia cassa o sede');
    expect(await exits()).toBe(0);
    await page.evaluate(() => host.allow('device.write'));
    await chooseFromMenu('Cambia cassa o sede');
    expect(await exits()).toBe(1);
  });

  it('a location without a till asks nobody, and happens once', async () => {
    await open('?employee');
    await button('Apri il menu').click();
    await page.waitForTimeout(350);
    await twice('Cambia sede');
    expect(await exits()).toBe(1);
  });
});
