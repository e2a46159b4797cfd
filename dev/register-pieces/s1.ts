import { open } from './drive';
for (const [width, height] of [
  [360, 740],
  [800, 1280],
  [1280, 800],
] as const) {
  const { page, shot, close } = await open('?paid', { width, height });
  await shot(`s${width}a`);
  await page.getByText('Margherita').last().click();
  await page.waitForTimeout(400);
  await shot(`s${width}b`);
  await close();
}
