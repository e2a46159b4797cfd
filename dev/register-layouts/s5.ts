/*
 * Follows one quantity edit on phone, till and tablet: select a line, swipe, open the quantity
 * keypad, type 12 and confirm three times. After each stage it logs a snapshot of the page's
 * state, so a lost selection or a doubled confirm shows up in the output. Phone and tablet use
 * touch, the till uses the mouse.
 */
import { open, SIZES } from './drive';
for (const [name, hasTouch] of [
  ['phone', true],
  ['till', false],
  ['tablet', true],
] as const) {
  const { page, shot, close } = await open('?lines=30', SIZES[name] as never, { hasTouch });
  const btn = (n: string) => page.getByRole('button', { name: n, exact: true });
  // Presses by raw coordinates at the centre of the box, which skips Playwright's own check that
  // the element can receive the click.
  const press = async (l: ReturnType<typeof btn>) => {
    const b = (await l.boundingBox())!;
    const [x, y] = [b.x + b.width / 2, b.y + b.height / 2];
    return hasTouch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y);
  };
  // JSON leaves out undefined values, so 'typed' is absent from the log while nothing is keyed.
  const state = () =>
    page.evaluate(() => {
      const p = (window as any).page;
      return JSON.stringify({
        sel: p.selection.get(),
        mode: p.state.keypadMode,
        tab: p.state.tab,
        typed: p.keyed.get()?.digits,
        last: p.state.snapshot.items.at(-1).quantity,
        explained: p.state.explained,
        failure: p.state.failure,
      });
    });
  // a swipe over lines and menu keeps the selection
  await press(page.getByText('Spaghetti alle vongole veraci', { exact: true }).filter({ visible: true }).first());
  await page.waitForTimeout(100);
  await page.getByText(/Tiramisù|Acqua|Caffè|Bistecca/).first();
  console.log(name, 'start', await state());
  // Replaces whatever the first press selected with the single line l29, and shows the menu tab,
  // so the later steps start from a known state.
  await page.evaluate(() => {
    const p = (window as any).page;
    p.selection.clear();
    p.selection.toggle(['l29']);
    p.set({ tab: 'menu' });
  });
  if (hasTouch) {
    const cdp = await page.context().newCDPSession(page);
    const h = SIZES[name][1];
    // A negative yDistance scrolls down, a positive one scrolls up.
    await cdp.send('Input.synthesizeScrollGesture', { x: 150, y: h - 100, yDistance: -150, speed: 800 });
    await cdp.send('Input.synthesizeScrollGesture', { x: 150, y: 200, yDistance: 100, speed: 800 });
    console.log(name, 'after swipes', await state());
  }
  await press(btn('Quantità'));
  await page.waitForTimeout(200);
  console.log(name, 'after ×', await state());
  await shot(`typing-${name}`);
  await press(btn('1'));
  await press(btn('2'));
  // Measured before the first tap, as confirming may take the button away. The next two taps then
  // hit the same spot whatever is there.
  const b = (await btn('Conferma').boundingBox())!;
  const tap = () => (hasTouch ? page.touchscreen.tap(b.x + 20, b.y + 20) : page.mouse.click(b.x + 20, b.y + 20));
  await tap();
  await tap();
  await tap();
  await page.waitForTimeout(500);
  console.log(name, 'after confirm ×3', await state(), 'dialogs', await page.getByRole('dialog').count());
  await shot(`confirmed-${name}`);
  await close();
}
