import { writeFile } from 'node:fs/promises';
import { chromium } from 'playwright-core';
import { installedBrowser } from '../../web/browser';
import { startWorld } from '../../world';
import { filmOfCode } from '../customers/film-of-code';
import { createTag } from '../../devices/nfc/nfc-field';

const world = await startWorld({ page: '/tmp/dist-assets/pieces' });
const host = new URL(world.url).host;
await writeFile('/tmp/shots-assets/code.y4m', await filmOfCode(`https://${host}/r/caf001`));
const browser = await chromium.launch({ ...installedBrowser(), args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream', '--use-file-for-fake-video-capture=/tmp/shots-assets/code.y4m'] });
const plain = await chromium.launch(installedBrowser());
const key = new URL(world.tillAddress).hash;
const open = async (b: any, query: string) => {
  const context = await b.newContext({ viewport: { width: 390, height: 800 }, geolocation: { latitude: 44.4056, longitude: 8.9463 }, permissions: ['geolocation'] });
  const page = await context.newPage();
  page.on('pageerror', (e: Error) => console.log('PAGE ERROR', e.message));
  page.on('console', (m: any) => (m.type() === 'error' || m.type() === 'warning') && console.log(m.text().slice(0, 300)));
  await page.goto(`${world.url}/works-assets?${query}${key}`);
  return page;
};
let n = 0;
const shot = async (page: any, name: string) => { await page.waitForTimeout(700); await page.screenshot({ path: `/tmp/shots-assets/${String(++n).padStart(2, '0')}-${name}.png` }); };
const button = (page: any, name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
try {
  const census = await open(browser, 'page=AssetScan&mode=census');
  await census.getByText(/Il cliente più/).waitFor({ timeout: 30000 });
  await shot(census, 'p-place');
  await button(census, 'Salva').click();
  await census.getByText('CAF-001 salvato').waitFor();
  await census.waitForTimeout(250);
  await census.screenshot({ path: '/tmp/shots-assets/p-notice.png' });
  await census.context().close();
  const wizard = await open(browser, 'page=WorkCompile&workId=int-spine');
  await wizard.getByText('Codice sconosciuto').or(wizard.getByText('Bene di un altro cliente')).first().waitFor({ timeout: 30000 });
  await shot(wizard, 'p-wizard');
} finally {
  await browser.close(); await plain.close(); await world.stop();
}
