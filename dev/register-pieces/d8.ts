/*
 * Profiles twenty clicks on 'Caffè' after ten unprofiled ones, which keep first-run costs out of
 * the result.
 */
import { open } from './drive';
import { profile } from './prof';
const { page, close } = await open('', { width: 800, height: 1280 });
const add = page.getByRole('button', { name: 'Caffè', exact: true }).last();
for (let i = 0; i < 10; i++) await add.click();
await profile(
  page,
  async () => {
    for (let i = 0; i < 20; i++) {
      await add.click();
      await page.waitForTimeout(100);
    }
  },
  60,
);
await close();
