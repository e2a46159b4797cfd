import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type BrowserContext, type Locator, type Page } from 'playwright-core';
import { largeOsteria } from '../cloud/demo/large';
import { DEMO_PASSWORD } from '../cloud/demo/staff';
import { installedBrowser } from '../web/browser';
import { startWorld } from '../world';
import { median } from './compare';
import { watchWords } from './watch-words';

/** A cheap tablet is some six times slower than a desk's processor. */
const SLOWED = 6;
const ROUNDS = 5;
const LINES = 30;
/** How long a finger stays on the glass. */
const FINGER_MS = 60;
/** Words that haven't come by then were renamed, or their page is broken. */
const WORDS_WITHIN_MS = 30_000;

const START_LIMIT_MS = 1500;
const PAGE_LIMIT_MS = 300;
const TAP_LIMIT_MS = 100;

/** By their names in the menu, each with the words by which somebody sees that it is there. */
const PAGES = {
  Sala: 'Nessun tavolo aperto.',
  Banco: 'Reparto 1',
  Asporto: 'Nessun asporto aperto.',
  Ordini: 'Nessun ordine aperto.',
  Clienti: 'Nuovo cliente',
  Documenti: 'Niente da fatturare.',
  Chiamate: 'Nessuna chiamata registrata.',
  Interventi: 'Cerca un bene',
  'Chiusura cassa': 'Chiusura fiscale',
  'Stampanti e hub': 'Torna alla sala',
};

const DISH = /^\w+ e \w+ \d+$/;

interface Wait {
  name: string;
  ms: number;
  limitMs: number;
}

/** How long somebody waits for the till, for a page that is opened for the first time, and for a dish they have tapped. */
export async function* waitsOnSlowTill(page: string, products: number): AsyncGenerator<Wait> {
  const world = await startWorld({ page, business: largeOsteria(products) });
  const files = await mkdtemp(join(tmpdir(), 'till-'));
  const viewport = { width: 1280, height: 800 };
  const device = await chromium.launchPersistentContext(files, { ...installedBrowser(), viewport });
  try {
    await device.addInitScript(watchWords);
    await makeTill(device, world.tillAddress);

    const starts: number[] = [];
    for (const [name, words] of Object.entries(PAGES)) {
      const waits: number[] = [];
      for (let round = 0; round < ROUNDS; round += 1) {
        const till = await openSlowly(device, world.url);
        starts.push(await till.evaluate(() => window.drawn('Vai al banco')));
        // What the start left for later is done by then.
        await till.waitForTimeout(4000);
        await button(till, 'Apri il menu').click();
        await till.waitForTimeout(1000);
        waits.push(await waitAfterTap(till, button(till, name), words));
        await till.close();
      }
      yield { name: `la prima volta in «${name}»`, ms: median(waits), limitMs: PAGE_LIMIT_MS };
    }
    yield { name: 'dall’avvio al primo tocco', ms: median(starts), limitMs: START_LIMIT_MS };

    const till = await openSlowly(device, world.url);
    await button(till, 'Vai al banco').click();
    const dishes = till.getByText(DISH).filter({ visible: true });
    await dishes.nth(LINES - 1).waitFor();
    const waits: number[] = [];
    for (const dish of (await dishes.allInnerTexts()).slice(0, LINES)) {
      waits.push(await waitAfterTap(till, till.getByText(dish, { exact: true }).last(), dish));
      await till.waitForTimeout(200);
    }
    yield { name: `un piatto toccato, con ${LINES} righe`, ms: median(waits.slice(-10)), limitMs: TAP_LIMIT_MS };
  } finally {
    await device.close();
    await rm(files, { recursive: true });
    await world.stop();
  }
}

const button = (till: Page, name: string) => till.getByRole('button', { name, exact: true }).last();

async function makeTill(device: BrowserContext, address: string): Promise<void> {
  const till = await device.newPage();
  await till.goto(address);
  await till.getByLabel('Email').fill('marta@levante.test');
  await till.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
  await button(till, 'Accedi').click();
  await till.getByRole('button', { name: /^Cassa sala/ }).click();
  await button(till, 'Conferma').click();
  await button(till, 'Vai al banco').waitFor();
  await till.waitForTimeout(2000);
  await till.close();
}

async function openSlowly(device: BrowserContext, address: string): Promise<Page> {
  const till = await device.newPage();
  const tools = await device.newCDPSession(till);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  await till.goto(address, { waitUntil: 'commit' });
  return till;
}

async function waitAfterTap(till: Page, target: Locator, words: string): Promise<number> {
  const wait = till.evaluate((awaited) => window.drawnAfterTap(awaited), words);
  await target.click({ delay: FINGER_MS });
  const isLate = till.waitForTimeout(WORDS_WITHIN_MS).then(() => {
    throw new Error(`«${words}» non compare dopo un tocco su ${target}`);
  });
  return Promise.race([wait, isLate]);
}
