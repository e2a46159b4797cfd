import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from 'playwright-core';
import { createPageHandler } from '../web/page-server';

export async function open(query = '', [width, height] = [360, 740], { hasTouch = false, slow = 1 } = {}) {
  const server = createServer(createPageHandler('/tmp/rl/page'));
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width, height }, locale: 'it-IT', hasTouch });
  const page: Page = await context.newPage();
  page.on('console', (m) => console.log('  [page]', m.text()));
  page.on('pageerror', (e) => console.log('  [error]', e.message));
  if (slow > 1) await (await context.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: slow });
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}/${query}`);
  await page.getByText('Tavolo 4').waitFor();
  await page.waitForTimeout(500);
  return {
    page,
    shot: (name: string) => page.screenshot({ path: `/tmp/rl/${name}.png` }),
    close: async () => {
      await browser.close();
      server.close();
    },
  };
}
export const SIZES = { phone: [360, 740], tablet: [800, 1280], till: [1280, 800] } as const;
