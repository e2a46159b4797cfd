/*
 * Times how long a menu button takes from release to paint, on an order opened with 60 lines and
 * 5000 products and with slow set to 6. The first argument picks the size, 'till' by default, and
 * any second argument adds a profiled run of the same taps.
 */
import { open, SIZES } from './drive';
import { profile } from '../register-pieces/prof';
const { page, close } = await open('?lines=60&products=5000', SIZES[(process.argv[2] ?? 'till') as 'till'] as never, {
  slow: 6,
});
await page.waitForTimeout(2000);
const toPaint = (name: string) =>
  page.evaluate(
    (name) =>
      new Promise<number>((resolve) => {
        const target = [...document.querySelectorAll<HTMLElement>('[role^=button]')].find((e) =>
          (e.getAttribute('aria-label') ?? e.innerText).startsWith(name),
        )!;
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
        // Waits 150 ms after the press so that the work it causes stays out of the figure; the
        // clock starts just before the release.
        setTimeout(() => {
          const start = performance.now();
          target.dispatchEvent(new PointerEvent('pointerup', { ...init, buttons: 0 }));
          // The frame callback runs before the browser paints, and the timeout queued inside it
          // runs afterwards, so the figure takes in rendering too.
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
        }, 150);
      }),
    name,
  );
for (const name of ['Caffè', 'Caffè', 'Caffè', 'Margherita', 'Caffè', 'Margherita', 'Caffè', 'Margherita']) {
  console.log(name, Math.round(await toPaint(name)));
  await page.waitForTimeout(400);
}
if (process.argv[3])
  await profile(
    page,
    async () => {
      for (const n of ['Caffè', 'Margherita', 'Caffè', 'Margherita', 'Caffè', 'Margherita', 'Caffè', 'Margherita']) {
        await toPaint(n);
        await page.waitForTimeout(100);
      }
    },
    40,
  );
await close();
