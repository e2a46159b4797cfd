/*
 * Times taps in a tall 800 by 1280 window with the processor slowed six times, first on 'Caffè'
 * and an order row, then on the plus button. Every tap is dispatched within the page and timed
 * until after the next frame. The pauses of 500 ms keep one tap's work from running into the next.
 */
import { open } from './drive';
const { page, shot, close } = await open('', { slow: 6, width: 800, height: 1280 });
console.log(
  'open',
  await page.evaluate(() => {
    const m = performance.getEntriesByName('ready')[0]!.startTime;
    const p = performance.getEntriesByName('lines')[0];
    return p ? p.startTime - m : null;
  }),
);
const toPaint = (act: string) =>
  page.evaluate(
    (name) =>
      new Promise<number>((resolve) => {
        const w = window as unknown as { done?: () => void };
        const target = [...document.querySelectorAll<HTMLElement>('[role^=button]')].findLast((e) =>
          (e.getAttribute('aria-label') ?? e.innerText).startsWith(name),
        )!;
        // The clock starts after the lookup but before the box is read, so any layout that reading
        // forces is included.
        const start = performance.now();
        const r = target.getBoundingClientRect();
        const init = {
          bubbles: true,
          pointerId: 1,
          pointerType: 'mouse',
          button: 0,
          buttons: 1,
          clientX: r.left + r.width / 2,
          clientY: r.top + r.height / 2,
          isPrimary: true,
          detail: 1,
        };
        target.dispatchEvent(new PointerEvent('pointerdown', init));
        // Follows the press at once, so the figure covers both handlers together.
        target.dispatchEvent(new PointerEvent('pointerup', { ...init, buttons: 0 }));
        void w;
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
      }),
    act,
  );
// The newline makes '1' match a row whose text has 1 alone on its first line, and not one that
// starts with 12.
for (const name of ['Caffè', 'Caffè', 'Caffè', 'Caffè', 'Caffè', '1\n']) {
  console.log(JSON.stringify(name), Math.round(await toPaint(name)), 'ms');
  await page.waitForTimeout(500);
}
for (const name of ['Un pezzo in più', 'Un pezzo in più', 'Un pezzo in più']) {
  console.log(name, Math.round(await toPaint(name)), 'ms');
  await page.waitForTimeout(500);
}
await shot('e');
await close();
