import { chromium, type Browser, type Page } from 'playwright-core';
import { startWorld } from '../world';
import { DEMO_PASSWORD } from '../cloud/demo/staff';

export async function openTill(
  width: number,
  height: number,
  options: Parameters<typeof startWorld>[0] = {},
  who = 'marta',
) {
  const world = await startWorld({ page: '/tmp/reg/page', port: 0, ...options });
  const browser: Browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ baseURL: world.url, viewport: { width, height } });
  const page: Page = await context.newPage();
  const logs: string[] = [];
  page.on('console', (m) => {
    if (!m.text().includes('[info]')) logs.push(m.text());
  });
  page.on('pageerror', (e) => logs.push('ERR ' + e.stack));
  const button = (label: string | RegExp) =>
    page.getByRole('button', { name: label, exact: true }).filter({ visible: true }).last();
  const text = (words: string | RegExp) => page.getByText(words, { exact: true }).filter({ visible: true }).last();
  await page.goto('/');
  await page.getByLabel('Email').fill(`${who}@levante.test`);
  await page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
  await button('Accedi').click();
  await button(/^Cassa sala/).click();
  if (!options.business) await button(/^Ristorante/).click();
  await button('Conferma').click();
  await button('Vai al banco').waitFor();
  return {
    world,
    browser,
    context,
    page,
    logs,
    button,
    text,
    shot: (name: string) => page.screenshot({ path: `/tmp/reg/${name}.png` }),
    async close() {
      console.log(logs.join('\n'));
      await browser.close();
      await world.stop();
    },
  };
}
