import { open } from './drive';
// How long until the frame that shows it, with the processor slowed six times.
const [query = '', w = '1280', h = '800'] = process.argv.slice(2);
const { page, close } = await open(query, { width: +w, height: +h, slow: 6 });
const timed = async (label: string, act: () => Promise<void>, done: string) => {
  await page.evaluate((text) => {
    const w = window as any;
    w.t = undefined;
    document.addEventListener(
      'pointerup',
      () => {
        const t0 = performance.now();
        const look = () => {
          if (document.body.innerText.includes(text))
            requestAnimationFrame(() => setTimeout(() => (w.t = performance.now() - t0)));
          else requestAnimationFrame(look);
        };
        requestAnimationFrame(look);
      },
      { once: true, capture: true },
    );
  }, done);
  await act();
  await page.waitForFunction(() => (window as any).t !== undefined);
  console.log(label, Math.round(await page.evaluate(() => (window as any).t)), 'ms');
  await page.waitForTimeout(1500);
};
const tiles = () => page.evaluate(() => document.querySelectorAll('[role="button "],[role=button]').length);
console.log('controls', await tiles());
const category = (n: number) =>
  page.getByRole('button', { name: /^(Pizze|Secondi|Contorni|Dolci|Vini rossi)$/ }).nth(n);
await page.addScriptTag({ content: `document.title='x'` });
for (let i = 0; i < 4; i++) {
  const before = await page.evaluate(() => (document.querySelector('[data-testid=said]') as HTMLElement)?.innerText);
  void before;
  await timed(
    'category',
    async () => {
      await category(i % 2).click();
    },
    'Margherita',
  );
}
const count = async () => Number(await page.getByTestId('count').innerText());
for (let i = 0; i < 4; i++) {
  const n = await count();
  await timed(
    'plain product',
    async () => {
      await page
        .getByRole('button', { name: /^Margherita/ })
        .first()
        .click();
    },
    `\n${n + 1}\n`,
  );
}
for (let i = 0; i < 2; i++) {
  await timed(
    'modifiers',
    async () => {
      await page
        .getByRole('button', { name: /^Tagliatelle al ragù/ })
        .first()
        .click();
    },
    'Gestisci modificatori',
  );
  await timed(
    'one option',
    async () => {
      await page.getByRole('button', { name: 'Media', exact: true }).first().click();
    },
    'Salva',
  );
  await page.getByRole('button', { name: 'Annulla' }).click();
  await page.waitForTimeout(1000);
}
await close();
