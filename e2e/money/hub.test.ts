import { expect, onTestFinished } from 'vitest';
import { startFiscalPrinter, type FiscalPrinter } from '../../dev/devices/fiscal-printer/fiscal-printer';
import type { World } from '../../dev/world';
import { PARTIES } from '../evening/parties';
import { Waiter } from '../evening/waiter';
import { it, type TillPage } from '../till-page';

const PATIENCE = { timeout: 60_000 };
const [COUPLE, FOUR, THREE] = [PARTIES[0]!, PARTIES[1]!, PARTIES[3]!];

/** Takes over when the first one can't print. */
async function bringSecondPrinter({ cloud: { state } }: World): Promise<FiscalPrinter> {
  const printer = await startFiscalPrinter({ serialNumber: '99MEY020002' });
  onTestFinished(() => printer.stop());
  const first = state.fiscalPrinters.get('porto-rt')!;
  state.fiscalPrinters.put({ ...first, id: 'veranda', name: 'RT veranda', port: printer.port, priority: 2 });
  return printer;
}

/** A manager opens the till, and leaves it to a cashier. */
async function open(till: TillPage): Promise<void> {
  await till.start('marta');
  await till.button(/^Account: /).click();
  await till.page.getByRole('menuitem', { name: 'Aggiungi account' }).click();
  await till.signIn('elisa');
  await till.button(/^Account: Elisa/).waitFor();
}

const totals = ({ memory }: FiscalPrinter) => memory.documents.map(({ receipt }) => receipt.totalCents);

it('lets a cashier settle what the printers left open', { timeout: 300_000 }, async ({ openTill, world }) => {
  const hall = world.devices.fiscalPrinters.get('porto-rt')!;
  const veranda = await bringSecondPrinter(world);
  const till = await openTill();
  const waiter = new Waiter(till);
  await open(till);
  const alert = (label: string) => till.button(new RegExp(`^Avvisi: ${label}`)).waitFor(PATIENCE);

  hall.state.paper = 'out';
  await waiter.seat(COUPLE);
  await waiter.tap('Contanti');
  await alert('Una stampa da controllare');
  veranda.next({ kind: 'cut' });
  await waiter.seat(FOUR);
  await waiter.tap('Contanti');
  await alert('2 stampe da controllare');

  await waiter.tap('Apri il menu', 'Stampanti e hub');
  await till.text(/carta finita · letto alle/).waitFor();
  const check = till.page.getByRole('button', { name: 'Controlla', exact: true });
  await check.first().click();
  await till.text('È uscito lo scontrino da €5,00?').waitFor(PATIENCE);
  await waiter.tap('No, ristampa');
  await expect.poll(() => totals(veranda), PATIENCE).toEqual([1000, 500]);
  await expect.poll(() => check.count(), PATIENCE).toBe(1);

  await check.click();
  await till.text('È uscito lo scontrino da €10,00?').waitFor(PATIENCE);
  // The second half of a hasty double tap must not type a digit.
  await till.button('Sì, è uscito').dblclick({ delay: 40 });
  // Whoever has said so by mistake can take it back.
  await waiter.tap('Indietro', 'Sì, è uscito');
  await waiter.tap(...'0001', 'Registra');
  await till.text('Stampanti e documenti: tutto in ordine.').waitFor(PATIENCE);
  const issued = () =>
    [...world.cloud.state.receipts]
      .map(({ numbers }) => numbers)
      .filter((numbers) => numbers?.printerSerial === veranda.memory.serialNumber)
      .map((numbers) => Number(numbers?.fiscalNumber));
  await expect.poll(issued, PATIENCE).toEqual([2, 1]);

  hall.state.paper = 'ok';
  await till.page.getByRole('button', { name: 'Prova', exact: true }).first().click();
  await till.text('Prova «Registratore fiscale»: ok').waitFor(PATIENCE);

  hall.state.refusesLottery = true;
  world.devices.cardTerminals.get('porto-pos')!.next({ ends: 'approved' });
  await waiter.tap('Torna alla sala');
  await waiter.seat(THREE);
  await waiter.tap('Cassa', 'Avanti', 'Carta di credito');
  await till.page.getByLabel('Codice lotteria', { exact: true }).fill('ABCD1234');
  await waiter.tap(/^(Totale|Da incassare) /);
  await till.text('Scontrino da €7,50 rifiutato dalla RT').waitFor(PATIENCE);
  await waiter.tap('Ristampa senza codice');
  // The printer that has refused it isn't asked again at once.
  await expect.poll(() => [...totals(hall), ...totals(veranda)], PATIENCE).toEqual([1000, 500, 750]);

  // The guest changes their mind, and nobody owes them a receipt any more.
  for (const printer of [hall, veranda]) printer.next({ kind: 'refused', status: 13 });
  await waiter.seat(COUPLE);
  await waiter.tap('Contanti');
  await alert('Una stampa da controllare');
  await till.button(/^Avvisi: Una stampa da controllare/).click();
  await waiter.tap('Scarta');
  await till.text(/^Scarto lo scontrino da /).waitFor(PATIENCE);
  await waiter.tap('Scarta');
  const discarded = () => [...world.cloud.state.receipts].filter(({ status }) => status === 'discarded').length;
  await expect.poll(discarded, PATIENCE).toBe(1);
});

it('says before it takes money that the till with the printer was never opened', async ({ openTill, world }) => {
  const bar = await openTill();
  const barman = new Waiter(bar);
  await bar.signIn('marta');
  await bar.chooseTill('Cassa bar');
  await barman.tap('Apri il menu', 'Stampanti e hub');
  await bar.text(/non so chi è l’hub di questa sede · MQTT connesso/).waitFor();
  await barman.tap('Torna alla sala');
  await barman.seat(COUPLE);
  await barman.tap('Contanti');
  await bar.text(/^La cassa che emette gli scontrini ora non risponde/).waitFor();
  expect(world.cloud.state.payments.size).toBe(0);
});
