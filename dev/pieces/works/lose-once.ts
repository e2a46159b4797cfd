import type { BrowserContext, Page } from 'playwright-core';
import { CLOUD_PATHS } from '../../cloud/addresses';

/**
 * The cloud does what it is asked the next time, and the page never hears of it. Not by the cloud's own fault: a browser
 * repeats a call whose line broke without a word.
 */
export async function loseOnce(page: Page | BrowserContext, operation: string): Promise<void> {
  let isLost = false;
  await page.route(`**${CLOUD_PATHS.graphql}`, async (route) => {
    if (isLost || !route.request().postData()?.includes(operation)) return route.fallback();
    isLost = true;
    await route.fetch();
    await route.abort();
  });
}
