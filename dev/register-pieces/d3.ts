/*
 * Repeats the handle checks with mouse and with touch: a short press, a long press, then a drag
 * upwards. Three small helpers hide the input kind, so both runs go through the same steps. The
 * touch run ends with a swipe to see that scrolling selects nothing.
 */
import { open } from './drive';
for (const hasTouch of [false, true]) {
  const { page, shot, close } = await open('', { hasTouch });
  const cdp = await page.context().newCDPSession(page);
  const grip = page.locator('[style*="touch-action: none"]');
  // Takes the third handle from the end, which leaves rows above it to drag across.
  const b = (await grip.nth(-3).boundingBox())!;
  const [x, y] = [b.x + 10, b.y + 20];
  console.log(b);
  // A touchEnd must carry an empty list of points, so leaving out the position means the finger is
  // lifted.
  const touch = (type: string, at?: number) =>
    cdp.send('Input.dispatchTouchEvent', { type: type as never, touchPoints: at === undefined ? [] : [{ x, y: at }] });
  // A mouse press has no position of its own, so the pointer is moved first.
  const down = async () => (hasTouch ? touch('touchStart', y) : (await page.mouse.move(x, y), await page.mouse.down()));
  const move = async (to: number) => (hasTouch ? touch('touchMove', to) : page.mouse.move(x, to));
  const up = async () => (hasTouch ? touch('touchEnd') : page.mouse.up());
  for (const ms of [50, 300]) {
    await down();
    await page.waitForTimeout(ms);
    await up();
    await page.waitForTimeout(200);
    console.log('tap of', ms, await page.locator('[aria-pressed=true]').count());
  }
  await down();
  await page.waitForTimeout(200);
  // Sixteen moves from 0 to 75 pixels, in steps of 5, rather than one leap.
  for (let dy = 0; dy <= 75; dy += 5) await move(y - dy);
  await page.waitForTimeout(100);
  await shot(`c${hasTouch}`);
  await up();
  await page.waitForTimeout(200);
  console.log('drag', await page.getByTestId('said').innerText());
  // a swipe over the rows scrolls and selects nothing
  const top = () =>
    page.evaluate(
      () =>
        [...document.querySelectorAll('div')].find(
          (e) => e.scrollHeight > 2000 && getComputedStyle(e).overflowY === 'auto',
        )?.scrollTop,
    );
  if (hasTouch) {
    // Two offsets that differ prove the swipe scrolled; the pressed count shows whether it also
    // selected a row.
    const before = await top();
    await cdp.send('Input.synthesizeScrollGesture', { x: 150, y: 200, yDistance: 150, speed: 800 });
    console.log('scrolled', before, await top(), await page.locator('[aria-pressed=true]').count());
  }
  await close();
}
