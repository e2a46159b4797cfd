import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from 'playwright-core';
import { createPageHandler } from '../web/page-server';

export async function open(query = '', { width = 360, height = 740, slow = 1, hasTouch = false } = {}) {
  const server = createServer(createPageHandler('/tmp/menu/page'));
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width, height }, locale: 'it-IT', hasTouch });
  const page: Page = await context.newPage();
  page.on('console', (m) => console.log('  [page]', m.text()));
  page.on('pageerror', (e) => console.log('  [error]', e.message));
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/${query}`);
  await page
    .getByRole('button', { name: query.includes('wait') ? 'Apri' : 'Segue', exact: true })
    .first()
    .waitFor();
  await page.waitForTimeout(400);
  const cdp = await context.newCDPSession(page);
  if (slow > 1) await cdp.send('Emulation.setCPUThrottlingRate', { rate: slow });
  return {
    page,
    cdp,
    shot: (name: string) => page.screenshot({ path: `/tmp/menu/shots/${name}.png` }),
    close: async () => {
      await browser.close();
      server.close();
    },
  };
}
