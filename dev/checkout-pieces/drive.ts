/*
 * Serves the page from a temporary folder on a port the system picks, opens it in Chromium and
 * hands back helpers that press buttons, read the state line and take screenshots. Every call has
 * a server and browser of its own, so the caller must end with close, which stops the browser
 * first and then the server.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from 'playwright-core';
import { createPageHandler } from '../web/page-server.ts';

export async function open(query = '', [width, height] = [360, 740], { hasTouch = false, slow = 1 } = {}) {
  const server = createServer(createPageHandler('/tmp/ck/page'));
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width, height }, locale: 'it-IT', hasTouch });
  const page: Page = await context.newPage();
  page.on('console', (m) => {
    if (!/Download the React|\[info\]/.test(m.text())) console.log('  [page]', m.text().slice(0, 400));
  });
  page.on('pageerror', (e) => console.log('  [error]', e.message));
  // Set before the page is loaded, so start-up is slowed too; a rate of 6 makes the processor six
  // times slower, and 1 leaves it alone.
  if (slow > 1) await (await context.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: slow });
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/${query}`);
  // The state line is drawn only once the database is filled, so after this the page can be
  // tapped.
  await page.getByTestId('state').waitFor();
  // A dialog may repeat a label of the page beneath it, such as Contanti; the last match in the
  // document is taken.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await button(name).click({ timeout: 3000 });
  };
  const state = () => page.getByTestId('state').innerText();
  return {
    page,
    button,
    tap,
    state,
    shot: async (name: string) => {
      await page.waitForTimeout(450);
      await page.screenshot({ path: `/tmp/ck/${name}.png` });
    },
    close: async () => {
      await browser.close();
      server.close();
    },
  };
}
export const SIZES = { phone: [360, 740], tablet: [800, 1280], till: [1280, 800] } as const;
