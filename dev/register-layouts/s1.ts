/*
 * Screenshots the page at each size in SIZES, with a second shot of the open keypad for all but
 * 'till'.
 */
import { open, SIZES } from './drive';
for (const [name, size] of Object.entries(SIZES)) {
  const { page, shot, close } = await open('', size as never);
  await shot(name);
  if (name !== 'till') {
    await page.getByText('Tastierino').click();
    await page.waitForTimeout(300);
    await shot(`${name}-keypad`);
  }
  await close();
}
