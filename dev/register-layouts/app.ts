import { execFileSync } from 'node:child_process';
import { chromium, type Page } from 'playwright-core';
import { CLIENT_ID, CLOUD_PATHS } from '../cloud/addresses.ts';
import { startWorld } from '../world.ts';
import { DEMO_PASSWORD } from '../cloud/demo/staff.ts';
if (!process.env.KEEP)
  execFileSync('../../node_modules/.bin/expo', ['export', '-p', 'web', '--output-dir', '/tmp/rl/app'], {
    cwd: new URL('../register-screen', import.meta.url).pathname,
    env: {
      ...process.env,
      EXPO_OFFLINE: '1',
      EXPO_PUBLIC_API_URL: CLOUD_PATHS.graphql,
      EXPO_PUBLIC_ASSETS_URL: CLOUD_PATHS.assets,
      EXPO_PUBLIC_SIGN_IN_URL: CLOUD_PATHS.signIn,
      EXPO_PUBLIC_COGNITO_POS_CLIENT_ID: CLIENT_ID,
      EXPO_NO_TELEMETRY: '1',
      EXPO_NO_TYPESCRIPT_SETUP: '1',
      CI: '1',
    },
    stdio: ['ignore', 'ignore', 'inherit'],
  });
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
const sizes = { phone: [360, 740], tablet: [800, 1280], till: [1280, 800] } as const;
const only = process.argv[2];
for (const [name, [width, height]] of Object.entries(sizes)) {
  if (only && only !== name) continue;
  const world = await startWorld({ page: '/tmp/rl/app', port: 0 });
  const context = await browser.newContext({
    baseURL: world.url,
    viewport: { width, height },
    hasTouch: name !== 'till',
  });
  const page: Page = await context.newPage();
  page.setDefaultTimeout(8000);
  const logs: string[] = [];
  page.on('console', (m) => logs.push(m.text()));
  page.on('pageerror', (e) => logs.push('ERR ' + e.stack));
  const shot = (what: string) => page.screenshot({ path: `/tmp/rl/${name}-${what}.png` });
  const button = (label: string | RegExp) =>
    page.getByRole('button', { name: label, exact: true }).filter({ visible: true }).last();
  try {
    await page.goto('/');
    await page.getByLabel('Email').fill('marta@levante.test');
    await page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
    await button('Accedi').click();
    for (const choice of ['Cassa sala', 'Ristorante']) await button(new RegExp(`^${choice}`)).click();
    await button('Conferma').click();
    await button('Vai al banco').click();
    await button('Manda in cucina').waitFor();
    await page.waitForTimeout(500);
    await shot('1-empty');
    await (await import('./journey')).journey({ page, name, shot, button });
  } catch (e) {
    console.log(name, 'FAILED', String(e).slice(0, 600));
    await shot('failed');
  }
  console.log(
    name,
    logs
      .filter((l) => !l.includes('[info]'))
      .slice(0, 10)
      .join('\n'),
  );
  await context.close();
  await world.stop();
}
await browser.close();
process.exit(0);
