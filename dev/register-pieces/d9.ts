/*
 * Takes its queries from the command line and opens the order 40 times for each, switching it
 * through window.show rather than a click. Browser counters read before and after each opening
 * give script and layout time, and the page's own marks give the time to first paint.
 */
import { open } from './drive';
// script + layout time of one opening, lowest decile of many, at full speed
for (const query of process.argv.slice(2)) {
  const { page, close } = await open(query, { width: 800, height: 1280 });
  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Performance.enable');
  // Returns a reader tied to one snapshot, so before and after can be compared by name. The
  // counters are in seconds, hence the 1000.
  const metric = async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    return (name: string) => metrics.find((m) => m.name === name)!.value * 1000;
  };
  const took: number[] = [],
    layout: number[] = [],
    first: number[] = [];
  for (let n = 0; n < 40; n++) {
    const before = await metric();
    await page.evaluate(() => (window as unknown as { show(on: boolean): void }).show(true));
    // Leaves time for the 'lines' mark; without it, the last entry would come from an earlier
    // opening.
    await page.waitForTimeout(80);
    const after = await metric();
    took.push(after('ScriptDuration') - before('ScriptDuration'));
    layout.push(
      after('LayoutDuration') + after('RecalcStyleDuration') - before('LayoutDuration') - before('RecalcStyleDuration'),
    );
    first.push(
      await page.evaluate(
        () =>
          performance.getEntriesByName('lines').at(-1)!.startTime -
          performance.getEntriesByName('ready').at(-1)!.startTime,
      ),
    );
    await page.evaluate(() => (window as unknown as { show(on: boolean): void }).show(false));
    await page.waitForTimeout(40);
  }
  // Of 40 sorted values index 4 is the fifth lowest, which leaves out most runs disturbed by other
  // work.
  const low = (times: number[]) => times.sort((a, b) => a - b)[4]!.toFixed(1);
  console.log(query, 'script', low(took), 'layout', low(layout), 'first paint', low(first));
  await close();
}
