/*
 * Measures taps on menu and keypad buttons and then on the plus button, with the processor slowed
 * six times. Each result has three numbers: time in the pointerdown handlers, time in the
 * pointerup handlers, and time from start to paint. Events are dispatched inside the page, which
 * keeps the driver's own delay out of the timing.
 */
import { open } from './drive';
const { page, shot, close } = await open('', { slow: 6, width: 1280, height: 800 });
const toPaint = (act: string) =>
  page.evaluate(
    (name) =>
      new Promise<string>((resolve) => {
        // Takes the last button whose label or text starts with the name, so a short name such as
        // '7' matches any label beginning with 7.
        const target = [...document.querySelectorAll<HTMLElement>('[role^=button]')].findLast((e) =>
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
        const start = performance.now();
        target.dispatchEvent(new PointerEvent('pointerdown', init));
        // dispatchEvent returns once the listeners have run, so this difference is their time.
        // Marks at 0, 12 and 20 ms would print '12 8'.
        const down = performance.now();
        target.dispatchEvent(new PointerEvent('pointerup', { ...init, buttons: 0 }));
        const up = performance.now();
        requestAnimationFrame(() =>
          setTimeout(() =>
            resolve(
              `${Math.round(down - start)} ${Math.round(up - down)} paint ${Math.round(performance.now() - start)}`,
            ),
          ),
        );
      }),
    act,
  );
for (const name of [
  'Pizza',
  'Margherita 50',
  'Pizza',
  'Margherita 50',
  'Pizza',
  'Margherita 50',
  'Pizza',
  '7',
  '8',
  'Pizza',
]) {
  console.log(JSON.stringify(name), await toPaint(name), 'ms');
  await page.waitForTimeout(700);
}
const row = page.getByText('Margherita 50').last();
// Selects the order row that the plus taps below are meant to act on.
await row.click();
await page.waitForTimeout(600);
for (const name of ['Un pezzo in più', 'Un pezzo in più', 'Un pezzo in più']) {
  console.log(name, await toPaint(name), 'ms');
  await page.waitForTimeout(500);
}
await shot('e');
await close();
