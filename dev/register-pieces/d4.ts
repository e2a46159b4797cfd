/*
 * Wheels up through an order of 200 lines and counts the steps where rows don't move by exactly
 * the wheel distance. Rows are tagged in the page and compared before and after each step, so rows
 * mounted or removed in between don't disturb the result. SLOW in the environment sets the
 * processor slowdown.
 */
import { open } from './drive';
const { page, shot, close } = await open('?lines=200', { slow: Number(process.env.SLOW ?? 1) });
// follow rows while wheeling up: each should move exactly by the wheel distance
const places = () =>
  page.evaluate(() => {
    const out: Record<string, number> = {};
    for (const e of document.querySelectorAll('[role^=button][aria-pressed], [role^=button]')) {
      const r = e.getBoundingClientRect();
      if (r.left < 5 && r.width > 200) out[(e as HTMLElement).innerText.replace(/\n/g, ' ') + ''] = r.top;
    }
    return out;
  });
await page.mouse.move(150, 200);
let jumps = 0;
const scroller = await page.evaluateHandle(() =>
  [...document.querySelectorAll('div')].find(
    (e) => getComputedStyle(e).overflowY === 'auto' && e.scrollHeight > e.clientHeight,
  )!,
);
const mark = () =>
  page.evaluate(() => {
    // tag nodes to follow them
    const w = window as unknown as { n?: number };
    // The counter lives on window, so numbering carries on between calls and no number is given
    // twice.
    w.n ??= 0;
    const out: [string, number][] = [];
    for (const e of document.querySelectorAll<HTMLElement>('[role^=button]')) {
      const r = e.getBoundingClientRect();
      // Keeps wide buttons at the left edge, which are the order rows.
      if (r.left < 5 && r.width > 200) {
        e.dataset.n ??= String(w.n++);
        out.push([e.dataset.n, r.top]);
      }
    }
    return out;
  });
for (let i = 0; i < 60; i++) {
  const before = new Map(await mark());
  await page.mouse.wheel(0, -100);
  await page.waitForTimeout(120);
  const after = await mark();
  // Rows present both times are compared by tag: a top of 240 that becomes 340 gives 100.
  const moves = after.filter(([n]) => before.has(n)).map(([n, top]) => Math.round(top - before.get(n)!));
  // Counts a jump when rows move by different amounts or the first doesn't move 100. Reaching the
  // top counts too, as rows then stand still.
  if (new Set(moves).size > 1 || moves[0] !== 100) {
    jumps++;
    if (jumps < 8) console.log(i, new Set(moves), after.length);
  }
}
console.log('jumps', jumps, await scroller.evaluate((e) => e.scrollTop), (await mark()).length);
await shot('d');
await close();
