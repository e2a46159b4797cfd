/*
 * Opens and closes the order 16 times for each query and prints the first time apart from the
 * median and the minimum, because a first opening also pays for code that hasn't run yet.
 */
import { open } from './drive';
for (const query of process.argv.slice(3).length ? process.argv.slice(3) : ['?wait', '?wait&fixed', '?wait&lines=3']) {
  const times: number[] = [];
  for (let i = 0; i < 1; i++) {
    const { page, close } = await open(query, { slow: 6, width: 800, height: 1280 });
    for (let n = 0; n < 16; n++) {
      await page.getByText('Apri').click();
      await page.waitForTimeout(400);
      times.push(
        await page.evaluate(() =>
          Math.round(
            performance.getEntriesByName('lines').at(-1)!.startTime -
              performance.getEntriesByName('ready').at(-1)!.startTime,
          ),
        ),
      );
      // The last round stays open so that the button count below sees the order.
      if (n < 15) await page.getByText('Chiudi').last().click();
      await page.waitForTimeout(300);
    }
    if (i === 0) console.log(await page.locator('[role^=button][aria-pressed], [role^=button]').count());
    await close();
  }
  // Fifteen times remain without the first, so index 7 is the middle one.
  console.log(query, 'first', times[0], 'median', times.slice(1).sort((a, b) => a - b)[7], 'min', Math.min(...times));
}
