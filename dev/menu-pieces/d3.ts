import { open } from './drive';
// Thread time of each gesture, all that it sets going included; times six for a cheap tablet.
const [query = '', w = '1280', h = '800'] = process.argv.slice(2);
const { page, cdp, close } = await open(query, { width: +w, height: +h });
await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
const metrics = async () =>
  Object.fromEntries((await cdp.send('Performance.getMetrics')).metrics.map((m) => [m.name, m.value]));
const ms = (a: any, b: any, k: string) => ((b[k] - a[k]) * 1000).toFixed(1);
const cost = async (label: string, act: () => Promise<void>) => {
  const a = await metrics();
  await act();
  await page.waitForTimeout(700);
  const b = await metrics();
  console.log(
    label.padEnd(16),
    'task',
    ms(a, b, 'TaskDuration'),
    'script',
    ms(a, b, 'ScriptDuration'),
    'layout',
    ms(a, b, 'LayoutDuration'),
    'style',
    ms(a, b, 'RecalcStyleDuration'),
  );
};
const tap = async (name: RegExp | string, n = 0) => {
  const box = (await page.getByRole('button', { name, exact: true }).nth(n).boundingBox())!;
  return () => page.mouse.click(box.x + 20, box.y + 10);
};
const category = (n: number) => tap(/^(Pizze|Secondi|Contorni|Dolci|Vini rossi)$/, n);
for (let i = 0; i < 6; i++) await cost('category', await category(i % 2));
for (let i = 0; i < 4; i++) await cost('product', await tap(/^Margherita/));
await cost('nothing', async () => {});
for (let i = 0; i < 3; i++) {
  await cost('modifiers', await tap(/^Tagliatelle al ragù/));
  await cost('option', await tap('Media'));
  if (query.includes('options')) await cost('plus', await tap(/^Aggiungi/, 2));
  await cost('annulla', await tap('Annulla'));
}
await close();
