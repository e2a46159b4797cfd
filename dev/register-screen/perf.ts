import { openTill } from './till';
import { largeOsteria } from '../cloud/demo/large';
const lines = Number(process.argv[2] ?? 60);
const till = await openTill(1280, 800, { business: largeOsteria() });
const { page, button, shot } = till;
const cdp = await till.context.newCDPSession(page);
const slow = (rate: number) => cdp.send('Emulation.setCPUThrottlingRate', { rate });
await page.waitForTimeout(3000);
await page.evaluate(() => {
  (window as any).measure = (ready: () => boolean) =>
    new Promise<number[]>((resolve) => {
      let start = 0,
        changed = 0;
      addEventListener(
        'pointerup',
        () => {
          start = performance.now();
        },
        { capture: true, once: true },
      );
      const observer = new MutationObserver(() => {
        if (!start || !ready()) return;
        observer.disconnect();
        changed = performance.now();
        requestAnimationFrame(() => {
          const c = new MessageChannel();
          c.port1.onmessage = () => resolve([changed - start, performance.now() - start]);
          c.port2.postMessage(0);
        });
      });
      observer.observe(document.body, { subtree: true, childList: true, characterData: true });
    });
});
const tileOf = async (place: number) => {
  const boxes = await page.evaluate(() =>
    [...document.querySelectorAll('[role^="button"]')]
      .filter(
        (b) =>
          /€ \d/.test(b.textContent ?? '') &&
          b.getBoundingClientRect().x < 760 &&
          b.getBoundingClientRect().width > 100,
      )
      .map((b) => {
        const r = b.getBoundingClientRect();
        return [r.x + r.width / 2, r.y + r.height / 2, b.textContent] as const;
      })
      .filter(([, y]) => y < 780),
  );
  return boxes[place % boxes.length]!;
};
await slow(6);
const opening = page.evaluate(() => (window as any).measure(() => document.body.innerText.includes('Ancora niente')));
await button('Vai al banco').click();
console.log('first opening', (await opening).map(Math.round));
await page.waitForTimeout(1500);
await slow(1);
for (let i = 0; i < lines; i++) {
  const [x, y] = await tileOf(i);
  await page.mouse.click(x, y);
  await page.waitForTimeout(25);
}
await page.waitForTimeout(1500);
await shot('perf');
await slow(6);
const results: number[][] = [];
for (let i = 0; i < 12; i++) {
  await page.waitForTimeout(1500);
  const [x, y] = await tileOf(lines + i);
  const total = () => page.evaluate(() => document.body.innerText);
  const timing = page.evaluate(() => {
    const before = [...document.querySelectorAll('*')]
      .filter((e) => e.children.length === 0 && /^[\d.]+,\d\d$/.test(e.textContent ?? ''))
      .map((e) => e.textContent)
      .join();
    return (window as any).measure(
      () =>
        [...document.querySelectorAll('*')]
          .filter((e) => e.children.length === 0 && /^[\d.]+,\d\d$/.test(e.textContent ?? ''))
          .map((e) => e.textContent)
          .join() !== before,
    );
  });
  await page.mouse.click(x, y);
  results.push((await timing).map(Math.round));
}
console.log('tap', JSON.stringify(results));
if (process.argv[3]) {
  await cdp.send('Profiler.enable');
  await cdp.send('Profiler.setSamplingInterval', { interval: 200 });
  await cdp.send('Profiler.start');
  for (let i = 0; i < 6; i++) {
    const [x, y] = await tileOf(lines + i + 12);
    await page.mouse.click(x, y);
    await page.waitForTimeout(1200);
  }
  const { profile } = await cdp.send('Profiler.stop');
  const self = new Map<string, number>();
  const dt = profile.timeDeltas!;
  const byId = new Map(profile.nodes.map((n) => [n.id, n]));
  profile.samples!.forEach((id, i) => {
    const f = byId.get(id)!.callFrame;
    const k = `${f.functionName}:${f.lineNumber}`;
    self.set(k, (self.get(k) ?? 0) + dt[i]!);
  });
  console.log(
    [...self]
      .sort((a, b) => b[1] - a[1])
      .slice(0, 40)
      .map(([k, v]) => `${(v / 6000).toFixed(1)}ms ${k}`)
      .join('\n'),
  );
}
await slow(1);
await page.getByRole('button', { name: 'Indietro' }).first().click();
await page.waitForTimeout(1000);
await slow(6);
const again = page.evaluate(() =>
  (window as any).measure(() =>
    [...document.querySelectorAll('*')].some(
      (e) => e.textContent === 'Contanti' && (e as HTMLElement).checkVisibility({ visibilityProperty: true } as never),
    ),
  ),
);
await button('Vai al banco').click();
console.log('opening 60 lines', (await again).map(Math.round));
await till.close();
process.exit(0);
