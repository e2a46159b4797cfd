import { execFileSync } from 'node:child_process';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { chromium, type Browser, type Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { createPageHandler } from '../web/page-server';

vi.setConfig({ testTimeout: 60_000, hookTimeout: 120_000 });

const PAGE = join(process.cwd(), 'dist/ui-gallery');
const server = createServer(createPageHandler(PAGE));
let browser: Browser;

beforeAll(async () => {
  execFileSync(join(process.cwd(), 'node_modules/.bin/expo'), ['export', '-p', 'web', '--output-dir', PAGE], {
    cwd: import.meta.dirname,
    shell: process.platform === 'win32',
    env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', EXPO_NO_TYPESCRIPT_SETUP: '1', CI: '1' },
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
  browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: ['--no-sandbox'],
  });
});
afterAll(async () => {
  await browser?.close();
  server.close();
});

async function open(section: string, { width = 1280, height = 800, scale = 'M' } = {}): Promise<Page> {
  const page = await browser.newPage({ viewport: { width, height } });
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/?section=${section}&scale=${scale}`);
  await page.getByRole('button', { name: section, exact: true }).waitFor();
  return page;
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();

describe('a press', () => {
  let page: Page;
  beforeAll(async () => void (page = await open('Touches')));

  /** What the last presses did. */
  async function done(): Promise<string> {
    await page.waitForTimeout(50);
    const log = (await page.getByTestId('log').innerText()).trim();
    await button(page, 'Azzera').click();
    return log;
  }

  test.each([
    ['Tocco', 1500, '', 'tocco'],
    ['Lungo', 100, '', 'tocco'],
    ['Lungo', 700, 'lungo', 'lungo'],
    ['Nascosto', 800, '', 'tocco'],
    ['Nascosto', 2200, 'nascosto', 'nascosto'],
    ['Spento', 50, '', ''],
    ['Dentro', 50, '', 'dentro'],
  ])('on %s held for %i ms', async (name, ms, whileHeld, inTheEnd) => {
    await button(page, name).hover();
    await page.mouse.down();
    await page.waitForTimeout(ms);
    expect((await page.getByTestId('log').innerText()).trim()).toBe(whileHeld);
    await page.mouse.up();
    expect(await done()).toBe(inTheEnd);
  });

  test('that slides off the control does nothing', async () => {
    await button(page, 'Lungo').hover();
    await page.mouse.down();
    await page.mouse.move(600, 600, { steps: 5 });
    await page.waitForTimeout(600);
    await page.mouse.up();
    expect(await done()).toBe('');
  });

  test('can come from the keyboard and from a screen reader, once each', async () => {
    for (const key of ['Enter', 'Space']) await button(page, 'Dentro').press(key);
    await page.getByRole('checkbox', { name: 'Casella' }).press('Space');
    await button(page, 'Tocco').evaluate((element: HTMLElement) => element.click());
    expect(await done()).toBe('dentro dentro casella tocco');
  });
});

test('a button that is off says why, until it is told that this was understood', async () => {
  const page = await open('Buttons', { width: 360, height: 740 });
  const dialog = page.getByRole('dialog', { name: 'Perché è spento' });
  const touches = async () => Number(await page.getByTestId('touches').innerText());

  await button(page, 'Spento').click();
  await dialog.getByText('Batti un importo.').waitFor();
  const before = await touches();
  await page.mouse.click(5, 5);
  await page.waitForTimeout(400);
  expect(await dialog.isVisible()).toBe(true);
  expect(await touches()).toBe(before + 1);

  await button(page, 'Ho capito').click();
  await dialog.waitFor({ state: 'detached' });
  await button(page, 'Spento').click();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
});

test.each([
  [360, 740, 'S'],
  [360, 740, 'XL'],
  [800, 1280, 'XL'],
  [1280, 800, 'XL'],
])('at %i × %i with texts at %s nothing leaves the page and every control has a name', async (width, height, scale) => {
  const page = await open('Texts', { width, height, scale });
  for (const section of ['Texts', 'Buttons', 'Tiles', 'Fields', 'Dialogs', 'Touches']) {
    await button(page, section).click();
    const outside = await page.evaluate(() =>
      [...document.querySelectorAll('#root *')]
        .filter((element) => element.getBoundingClientRect().right > window.innerWidth + 1)
        .map((element) => element.textContent),
    );
    expect(outside).toEqual([]);
    expect(await page.locator('#root').ariaSnapshot()).not.toMatch(/- (button|checkbox|textbox)( \[\w+\])*:?$/m);
  }
});
