/*
 * Times the customer search from the change of the field until the awaited text is drawn, for
 * several queries among 5000 customers.
 */
import { open } from './drive.ts';
const c = await open('?lines=60&customers=5000', [1280, 800], { slow: 6 });
await c.tap('Cassa', 'Avanti');
const field = c.page.getByLabel('Cliente', { exact: true });
for (const [q, wait] of [
  ['ros', 'Genova'],
  ['tra', 'E altri'],
  ['trat', 'E altri'],
  ['numero 77', '7700'],
]) {
  // Clears the previous matches and waits for that to settle, since tra and trat await the same
  // text.
  await field.fill('');
  await c.page.waitForTimeout(600);
  // The prototype's setter is used because React would otherwise see no change of value and ignore
  // the input event.
  const ms = await c.page.evaluate(
    `new Promise((done) => { const t0 = performance.now(); const o = new MutationObserver(() => { if (document.body.innerText.includes(${JSON.stringify(wait)}) && !window.__d) { window.__d = 1; requestAnimationFrame(() => setTimeout(() => { o.disconnect(); window.__d = 0; done(performance.now() - window.__typed); })); } }); o.observe(document.body, { subtree: true, childList: true, characterData: true }); const i = document.querySelector('input[aria-label=Cliente]'); const set = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value').set; window.__typed = performance.now(); set.call(i, ${JSON.stringify(q)}); i.dispatchEvent(new Event('input', { bubbles: true })); })`,
  );
  // Takes off the search's deliberate wait of 250 ms.
  console.log(q, Math.round(Number(ms)) - 250);
}
await c.close();
process.exit(0);
