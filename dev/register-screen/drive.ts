import { openTill } from './till';
const [width, height, prefix] = [
  Number(process.argv[2] ?? 1280),
  Number(process.argv[3] ?? 800),
  process.argv[4] ?? 'j',
];
const till = await openTill(width, height);
const { page, button, text, shot } = till;
const step = async (name: string, act: () => Promise<unknown>) => {
  try {
    await act();
  } catch (e) {
    console.log('FAIL', name, String(e).slice(0, 300));
  }
  await page.waitForTimeout(400);
  await shot(`${prefix}-${name}`);
};
page.setDefaultTimeout(4000);
const tile = (name: string) =>
  page.getByText(name, { exact: true }).filter({ visible: true }).and(page.locator(':not([role=listitem] *)')).first();
const inDialog = (name: string | RegExp) =>
  page.locator('[role=dialog],[aria-modal=true]').last().getByRole('button', { name, exact: true }).last();
const menu = async (name: string) => {
  const b = page.getByRole('button', { name: new RegExp('^' + name) }).filter({ visible: true });
  await b.first().click();
};
await button('Vai al banco').click();
await page.waitForTimeout(500);
console.log(
  await page.evaluate(() =>
    [...document.querySelectorAll('[role=button],button')]
      .slice(0, 30)
      .map((b) => b.getAttribute('aria-label') ?? b.textContent),
  ),
);
await step('1-taps', async () => {
  for (const p of ['Acciughe ripiene', 'Acciughe ripiene', 'Polpo e patate', 'Cappon magro', 'Cappon magro'])
    await menu(p);
});
await step('2-select', () => page.getByText('Cappon magro').filter({ visible: true }).last().click());
await step('3-info', () => button(/^Banco/).click());
await step('4-table', () => inDialog('Cambia tavolo').click());
await step('5-seat', () => inDialog('3').click());
await step('6-seated', () => inDialog('Apri il tavolo').click());
await step('7-modifiers', () => button('Modificatori').click());
await step('7b', () => inDialog('Annulla').click());
await step('8-send', () => button('Manda in cucina').click());
await step('9-sent', () => page.getByText('Invia senza stampare').click());
await till.close();
process.exit(0);
