/*
 * Opens the locally served till in Chromium with an Italian locale and Rome time, echoes page
 * errors and warnings to the terminal, and hands back a screenshot helper; the caller has to close
 * the browser.
 */
import { chromium } from 'playwright-core';
export async function till({ width = 1280, height = 800 } = {}) {
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  const context = await browser.newContext({ viewport: { width, height }, locale: 'it-IT', timezoneId: 'Europe/Rome' });
  const page = await context.newPage();
  page.on('console', (m) => ['error', 'warning'].includes(m.type()) && console.log('  [page]', m.text().slice(0, 300)));
  page.on('pageerror', (e) => console.log('  [error]', e.message));
  await page.goto('http://localhost:8137/');
  const shot = (name: string) => page.screenshot({ path: `/tmp/menu/shots/${name}.png` });
  return { browser, page, shot };
}
