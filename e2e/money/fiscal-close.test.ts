import { expect } from 'vitest';
import { askTill } from '../../dev/cloud/devices/issues';
import { formatEuro } from '../../src/ui/kit/text/euro';
import { fiscalPrinter } from '../evening/tonight';
import { it, type TillPage } from '../till-page';

const SHOTS = process.env.SHOTS;
const shoot = async ({ page }: TillPage, name: string) => {
  if (!SHOTS) return;
  await page.waitForTimeout(500);
  await page.screenshot({ path: `${SHOTS}/${name}.png` });
};

/** Sells a dish over the counter. */
async function sell(till: TillPage, dish: string): Promise<void> {
  await till.button(new RegExp(`^${dish} ?€`)).click();
  await till.button('Contanti').click();
}

it('closes the day with the figures of the printer and of the cloud', async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  await till.button('Vai al banco').click();
  for (const dish of ['Polpo e patate', 'Cappon magro']) await sell(till, dish);
  const { memory } = fiscalPrinter(world);
  const { payments, fiscalDayCloses } = world.cloud.state;
  await expect.poll(() => payments.size).toBe(2);
  await expect.poll(() => [...world.cloud.state.receipts].filter(({ status }) => status === 'issued').length).toBe(2);
  const paid = [...payments].reduce((sum, { amountCents }) => sum + amountCents, 0);
  expect(memory.day.totalCents).toBe(paid);

  await till.button('Indietro').click();
  await till.button('Chiusura cassa').click();
  const figure = (label: string, value: string) =>
    till.page
      .getByText(new RegExp(`^${label}$`))
      .locator('..')
      .getByText(value)
      .waitFor();
  await figure('Incassato', formatEuro(paid));
  await figure('Scontrini €', formatEuro(paid));
  await shoot(till, 'close-wide');

  // Nobody touches this till while the other one sells.
  const bar = await openTill(1280, 800, 'cassa-2');
  await bar.signIn('marta');
  await bar.chooseTill('Cassa bar');
  await bar.button('Vai al banco').click();
  await sell(bar, 'Polpo e patate');
  await expect.poll(() => payments.size).toBe(3);
  const sold = [...payments].reduce((sum, { amountCents }) => sum + amountCents, 0);
  await figure('Incassato', formatEuro(sold));

  // While the tablet sleeps, another till takes money.
  const look = (state: 'hidden' | 'visible') =>
    till.page.evaluate((now) => {
      Object.defineProperty(document, 'visibilityState', { value: now, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  await look('hidden');
  const [payment] = payments;
  payments.put({ ...payment!, id: 'elsewhere', amountCents: 100 });
  await look('visible');
  await figure('Incassato', formatEuro(sold + 100));
  await till.page.setViewportSize({ width: 390, height: 800 });
  await shoot(till, 'close-narrow');

  await till.button('Chiusura fiscale').click();
  await till.button('Chiudi la giornata').dblclick();
  await till.text('Chiusura fiscale: richiesto').waitFor();
  await till.text(/dall’ultima chiusura, oggi alle/).waitFor();
  await figure('Incassato', formatEuro(0));
  expect(memory.closures).toBe(1);
  expect(fiscalDayCloses.size).toBe(1);
  await shoot(till, 'closed-narrow');
});

it('lets the office settle from afar what got stuck', async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  await till.button('Vai al banco').click();
  const { deviceIssues, orderLines } = world.cloud.state;
  const served = () => [...orderLines].map(({ name }) => name);
  const refuse = async (dish: string) => {
    world.faults.next({ kind: 'refused', code: 'ORDERS_VALIDATION_ERROR', rule: 'invalid_quantity' }, 'AddOrderItem');
    await till.button(new RegExp(`^${dish} ?€`)).click();
    await till.button(/^Stato della sincronizzazione: 1 gesto fermo/).waitFor();
  };
  /** Each time that somebody takes the till in hand it looks what the office wants, unless it is still at that. */
  const office = (read: () => unknown) => expect.poll(async () => (await till.comeBack(), read()));
  const answers = () => [...deviceIssues].map(({ lastAnswer }) => lastAnswer?.outcome);
  const isSettled = () => till.button('Stato della sincronizzazione: Tutto sincronizzato').waitFor();

  await refuse('Polpo e patate');
  await office(() => deviceIssues.size).toBe(1);
  await till.button(/^Stato della sincronizzazione/).click();
  await till.button(/1 anomalia/).click();
  await till.text('Comando rifiutato').waitFor();
  await shoot(till, 'issues');
  await till.button('Chiudi').click();
  await till.button('Chiudi').click();
  for (const { id } of deviceIssues) askTill(world.cloud.state, id, 'retry', 'first');
  await office(answers).toEqual(['retried']);
  await isSettled();
  expect(served()).toEqual(['Polpo e patate']);

  await refuse('Insalata di mare');
  await office(() => deviceIssues.size).toBe(2);
  for (const { id } of deviceIssues) askTill(world.cloud.state, id, 'discard', 'second');
  await office(answers).toEqual(['retried', 'discarded']);
  await isSettled();
  expect(served()).toEqual(['Polpo e patate']);
});
