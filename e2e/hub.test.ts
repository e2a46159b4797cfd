/*
 * Leaves two receipts in doubt and has them settled at the till. The first printer runs out of
 * paper, a second one is made to fail in the middle of its work, and the alerts count up to two.
 * One doubt is then answered with a reprint and the other with the word that the receipt came out.
 * The second printer's memory tells whether the answers printed what they should, and pictures are
 * taken in a wide and a narrow window.
 */
import { expect, onTestFinished } from 'vitest';
import { startFiscalPrinter } from '../dev/devices/fiscal-printer/fiscal-printer';
import type { FiscalPrinter } from '../dev/devices/fiscal-printer/fiscal-printer';
import type { World } from '../dev/world';
import { PARTIES } from './evening/parties';
import { Waiter } from './evening/waiter';
import { it } from './till-page';
import type { TillPage } from './till-page';

const PATIENCE = { timeout: 60_000 };

/** Takes over when the first one can't print. */
async function bringSecondPrinter({ cloud: { state } }: World): Promise<FiscalPrinter> {
  const printer = await startFiscalPrinter({ serialNumber: '99MEY020002' });
  // Registered right after the start, so the printer is stopped even if a later step fails.
  onTestFinished(() => printer.stop());
  const { port } = printer;
  // Copies the first printer's entry and changes what must differ. The port is known only once the
  // printer runs, so the start comes first.
  state.fiscalPrinters.put({ ...state.fiscalPrinters.get('porto-rt')!, id: 'veranda', name: 'RT veranda', port, priority: 2 });
  return printer;
}

async function shoot(till: TillPage, name: string): Promise<void> {
  for (const [width, height] of [[1280, 800], [390, 800]] as const) {
    await till.page.setViewportSize({ width, height });
    await till.page.waitForTimeout(400);
    await till.page.screenshot({ path: `/tmp/hub-shots/${name}-${width}.png` });
  }
  // Back to the wide window, because the steps that follow are written for it.
  await till.page.setViewportSize({ width: 1280, height: 800 });
  await till.page.waitForTimeout(300);
}

const receiptsOf = ({ memory }: FiscalPrinter) => memory.documents.map(({ receipt }) => receipt.totalCents);

/**
 * Takes a picture of the failure and throws the same error again, so the test still fails with its
 * real cause.
 */
const guarded = async (till: TillPage, work: () => Promise<void>) => work().catch(async (error) => { await till.page.screenshot({ path: '/tmp/hub-shots/failed.png' }); throw error; });

it('a cashier settles what two printers left open', { timeout: 240_000 }, async ({ openTill, world }) => {
  const hall = world.devices.fiscalPrinters.get('porto-rt')!;
  const veranda = await bringSecondPrinter(world);
  const till = await openTill();
  const waiter = new Waiter(till);
  const sell = async (party: (typeof PARTIES)[number]) => {
    await waiter.seat(party);
    // Nothing is ordered: the bill is the cover charge that came with seating. The wait below has
    // its own long timeout, as a printer in trouble keeps the till busy.
    await waiter.tap('Contanti');
    await till.button('Al banco').waitFor(PATIENCE);
  };
  till.page.on('console', (message) => message.type() === 'error' && console.log(message.text().slice(0, 400)));
  till.page.on('pageerror', (error) => console.log(String(error.stack).slice(0, 1500)));
  await guarded(till, async () => {
  await till.start('marta');
  await till.button(/^Account: /).click();
  await till.page.getByRole('menuitem', { name: 'Aggiungi account' }).click();
  await till.signIn('elisa');
  await till.button(/^Account: Elisa/).waitFor();

  // Before the first sale, so that it already meets the empty printer.
  hall.state.paper = 'out';
  await sell(PARTIES[0]!);
  // Waiting for the first alert keeps the two troubles apart; the cut is armed only after it.
  await till.button(/^Avvisi: Una stampa da controllare/).waitFor(PATIENCE);
  veranda.next({ kind: 'cut' });
  await sell(PARTIES[1]!);
  await till.button(/^Avvisi: 2 stampe da controllare/).waitFor(PATIENCE);

  await till.button('Apri il menu').click();
  await till.button('Stampanti e hub').click();
  await till.text(/carta finita · letto alle/).waitFor();
  await shoot(till, 'now');
  // Two sales are in doubt, but the second printer holds one document. This is the number that the
  // reprint has to raise.
  expect(receiptsOf(veranda)).toHaveLength(1);

  await till.button('Controlla').click();
  await till.text(/È uscito lo scontrino da/).waitFor(PATIENCE);
  await shoot(till, 'ask');

  await till.button('No, ristampa').click();
  await till.text(/È uscito lo scontrino/).waitFor({ state: 'detached' });
  // The reprint adds exactly one document, from 1 to 2. It is polled because the question can be
  // gone before the printer is done.
  await expect.poll(() => receiptsOf(veranda), PATIENCE).toHaveLength(2);
  await till.button('Controlla').click();
  // Answers the remaining doubt. The long wait covers the time until the question is up.
  await till.button('Sì, è uscito').click(PATIENCE);
  await shoot(till, 'number');
  await till.button('Chiudi').or(till.button(/^Non leggo/)).waitFor();
  await till.page.keyboard.press('Escape');
  await till.page.getByRole('tab', { name: 'Documenti' }).click();
  await shoot(till, 'documents');
  await till.page.getByRole('tab', { name: 'Manutenzione' }).click();
  await shoot(till, 'maintenance');
  await till.button('Leggi dati RT').click();
  await till.text('Letto alle').waitFor();
  await shoot(till, 'info');
  });
});
