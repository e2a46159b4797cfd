/*
 * Prints the timings from timeView, then profiles the typing of six digits into the custom amount
 * and lists the 25 functions with the most time of their own. Dialog and keypad are opened before
 * the profiler starts, so their cost stays out.
 */
import { open } from './drive.ts';
const c = await open('?lines=60&customers=5000', [1280, 800], { slow: 6 });
console.log(await c.page.evaluate('window.timeView()'));
await c.tap('Cassa', 'Cifra');
const cdp = await c.page.context().newCDPSession(c.page);
await cdp.send('Profiler.enable');
await cdp.send('Profiler.setSamplingInterval', { interval: 200 });
await cdp.send('Profiler.start');
for (const k of ['1', '2', '3', '4', '5', '6']) {
  await c.tap(k);
  await c.page.waitForTimeout(150);
}
const { profile } = (await cdp.send('Profiler.stop')) as any;
const self = new Map<string, number>();
const nodes = new Map(profile.nodes.map((n: any) => [n.id, n]));
profile.samples.forEach((id: number, i: number) => {
  const n: any = nodes.get(id);
  const k =
    n.callFrame.functionName +
    ' ' +
    n.callFrame.url.split('/').pop().slice(0, 12) +
    ':' +
    n.callFrame.lineNumber +
    ':' +
    n.callFrame.columnNumber;
  // Time goes to the function on top of the stack, not to its callers. Deltas are in microseconds:
  // 200 adds 0.2 ms.
  self.set(k, (self.get(k) ?? 0) + profile.timeDeltas[i] / 1000);
});
console.log(
  [...self]
    .sort((a, b) => b[1] - a[1])
    .slice(0, 25)
    .map(([k, v]) => `${v.toFixed(1)} ${k}`)
    .join('\n'),
);
await c.close();
process.exit(0);
