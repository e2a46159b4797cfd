/*
 * Profiles one opening of the order, from the 'Apri' click until half a second later.
 */
import { open } from './drive';
import { profile } from './prof';
const { page, close } = await open('?wait', {});
await profile(page, async () => {
  await page.getByText('Apri').click();
  await page.waitForTimeout(500);
});
await close();
