/*
 * Tries on the till size, once with the mouse and once with touch, which taps change the
 * selection. Nothing is asserted: the logs and shots are there to be read. The steps build on each
 * other, since the dish selected before the total tap is still wanted when keypad mode starts.
 */
import { open, SIZES } from './drive';
for (const hasTouch of [false, true]) {
  const { page, shot, close } = await open('', SIZES.till as never, { hasTouch });
  const tap = (x: number, y: number) => (hasTouch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y));
  // Returns the centre of a match, so a box at x 100 with width 40 gives 120. The default -1 takes
  // the last match in the document; 'Caffè' below asks for the first.
  const at = async (name: string, n = -1) => {
    const b = (await page.getByText(name, { exact: true }).nth(n).boundingBox())!;
    return [b.x + b.width / 2, b.y + b.height / 2] as const;
  };
  const sel = () => page.evaluate(() => JSON.stringify((window as any).page.selection.get()));
  await tap(...(await at('Tiramisù della casa')));
  await page.waitForTimeout(100);
  console.log('selected', await sel());
  await shot(`sel-${hasTouch}`);
  // These fixed pixels belong to the till size and its present layout; moving the panels makes the
  // tap land elsewhere.
  await tap(1000, 440);
  await page.waitForTimeout(100);
  console.log('after empty tap', await sel());
  await tap(...(await at('Tiramisù della casa')));
  await page.waitForTimeout(100);
  // total: doesn't clear
  await tap(1000, 524);
  await page.waitForTimeout(100);
  console.log('after total tap', await sel());
  // modes
  await page.getByRole('button', { name: 'Quantità' }).click();
  await page.waitForTimeout(100);
  await shot(`mode-${hasTouch}`);
  console.log('after mode', await sel(), await page.evaluate(() => (window as any).page.state.keypadMode));
  await page.getByRole('button', { name: '3', exact: true }).click();
  await page.waitForTimeout(100);
  await tap(1000, 524);
  await page.waitForTimeout(100);
  console.log('after total tap in mode', await sel());
  await shot(`typed-${hasTouch}`);
  // fast product taps
  await page.evaluate(() => (window as any).page.set({ keypadMode: null }));
  // Measured once, so no lookup slows the ten taps. The printed quantities show whether a tap was
  // lost.
  const [x, y] = await at('Caffè', 0);
  for (let i = 0; i < 10; i++) await tap(x, y);
  await page.waitForTimeout(300);
  console.log(
    await page.evaluate(() =>
      (window as any).page.state.snapshot.items.map((i: any) => `${i.quantity} ${i.name}`).join(' | '),
    ),
  );
  // drag over menu with mouse/touch: nothing picked, selection stays
  await close();
}
