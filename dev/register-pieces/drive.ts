/*
 * Serves the built page from a local port, opens it in headless Chromium and hands back the page
 * with a screenshot helper and a close function. The caller must call close, or the browser and
 * server stay up.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from 'playwright-core';
import { createPageHandler } from '../web/page-server';

export async function open(query = '', { width = 360, height = 740, slow = 1, hasTouch = false } = {}) {
  const server = createServer(createPageHandler('/tmp/kb/page'));
  // Port 0 lets the system choose a free port, which is known only once listening has begun.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width, height }, locale: 'it-IT', hasTouch });
  const page: Page = await context.newPage();
  page.on('console', (m) => console.log('  [page]', m.text()));
  page.on('pageerror', (e) => console.log('  [error]', e.message));
  // Set before loading, so start-up is slowed as well.
  if (slow > 1) {
    const cdp = await context.newCDPSession(page);
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: slow });
  }
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/${query}`);
  // More than one text can match, and waitFor fails on several matches, so last() narrows it to
  // one.
  await page
    .getByText(query.includes('wait') ? 'Apri' : 'Coperto')
    .or(page.getByText('Segue'))
    .last()
    .waitFor();
  await page.waitForTimeout(400);
  return {
    page,
    shot: (name: string) => page.screenshot({ path: `/tmp/kb/${name}.png` }),
    // The browser goes first, so its connections end before the server closes.
    close: async () => {
      await browser.close();
      server.close();
    },
  };
}
