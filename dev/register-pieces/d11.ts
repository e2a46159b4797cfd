/*
 * Profiles twenty taps that switch between two products, after ten unprofiled ones that let the
 * page warm up. TOP in the environment sets the last argument given to the profiler.
 */
import { open } from './drive';
import { profile } from './prof';
const { page, close } = await open('', { width: 1280, height: 800 });
await page.evaluate(() => {
  // Installed on window so that a tap runs wholly inside the page, without locator work showing in
  // the profile.
  Object.assign(window, {
    tap: (name: string) => {
      const target = [...document.querySelectorAll<HTMLElement>('[role^=button]')].find((e) =>
        e.innerText.startsWith(name),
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
      target.dispatchEvent(new PointerEvent('pointerup', { ...init, buttons: 0 }));
    },
  });
});
const taps = (n: number) =>
  page.evaluate(async (count) => {
    for (let i = 0; i < count; i++) {
      // Even turns tap 'Margherita 50' and odd ones 'Pizza', so consecutive taps differ.
      (window as unknown as { tap(name: string): void }).tap(i % 2 ? 'Pizza' : 'Margherita 50');
      await new Promise((r) => setTimeout(r, 300));
    }
  }, n);
await taps(10);
await profile(page, () => taps(20), Number(process.env.TOP ?? 90));
await close();
