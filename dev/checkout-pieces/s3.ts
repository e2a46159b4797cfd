/*
 * Measures how long single taps in the checkout take to show their result, with 60 lines, 5000
 * customers and a slowed processor. The steps form one session and must stay in this order, since
 * each starts from the screen the last one reached; the final step records a payment.
 */
import { open } from './drive.ts';
const c = await open('?lines=60&customers=5000', [1280, 800], { slow: 6 });
async function timed(name: string, act: () => Promise<void>, until: string) {
  // Only installs the listener and returns, so that act can tap afterwards. The clock starts at
  // pointerup, the condition is checked once per frame, and the time is taken in a timeout after
  // one further frame, so drawing is included.
  const ms = await c.page.evaluate(
    `new Promise((done) => { window.__t = 0; window.__until = ${until}; document.addEventListener('pointerup', () => { window.__t = performance.now(); const look = () => window.__until() ? requestAnimationFrame(() => setTimeout(() => window.__done = performance.now() - window.__t)) : requestAnimationFrame(look); look(); }, { once: true, capture: true }); done(); })`,
  );
  await act();
  await c.page.waitForFunction('window.__done !== undefined', undefined, { timeout: 8000 });
  console.log(
    name,
    await c.page.evaluate('(() => { const d = window.__done; window.__done = undefined; return Math.round(d); })()'),
    'ms',
  );
}
const has = (text: string) => `() => document.body.innerText.includes(${JSON.stringify(text)})`;
await timed('open', () => c.tap('Cassa'), has('Il cliente pagherà'));
await timed('cifra', () => c.tap('Cifra'), has('Al massimo'));
// Digits enter from the cents: 7 gives €0,07, and 8 after it gives €0,78.
await timed('key', () => c.tap('7'), has('€0,07'));
await timed('key', () => c.tap('8'), has('€0,78'));
await timed('items', () => c.tap('Singoli piatti'), has('Che cosa sta pagando'));
await timed('plus', () => c.button(/^Aggiungi Coperto/).click(), has('€5,00\n'));
await timed('avanti', () => c.tap('Avanti'), has('3. Metodo'));
await timed('method', () => c.tap('Bancomat'), has('Codice lotteria'));
await timed('metodo', () => c.tap('Contanti'), `() => !document.body.innerText.includes('Codice lotteria')`);
await c.page.getByLabel('Cliente', { exact: true }).fill('tra');
const t = Date.now();
await c.page.getByText(/^E altri/).waitFor();
console.log('search', Date.now() - t, 'ms of which 250 wait');
await timed(
  'pay',
  () => c.tap(/^Totale/),
  `() => document.querySelector('[data-testid=state]').innerText.includes('pagamenti 1')`,
);
await c.close();
process.exit(0);
