import { open } from './drive';
const { page, shot, close } = await open('', { width: 800, height: 1280, slow: 6 });
await page.mouse.move(400, 800);
for (let i = 0; i < 12; i++) {
  await page.mouse.wheel(0, 900);
  await page.waitForTimeout(30);
}
await shot('scrolling');
await page.waitForTimeout(1500);
await shot('scrolled');
await page.getByRole('button', { name: 'Secondi', exact: true }).first().click();
await page.waitForTimeout(100);
await shot('switched');
await page.waitForTimeout(1500);
await shot('switched-later');
await close();
