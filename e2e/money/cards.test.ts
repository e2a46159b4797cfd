import { expect, onTestFinished } from 'vitest';
import { planCloudCard } from '../../dev/cloud/cards/cloud-terminals';
import { DEMO_PASSWORD } from '../../dev/cloud/demo/staff';
import { startFiscalPrinter } from '../../dev/devices/fiscal-printer/fiscal-printer';
import type { World } from '../../dev/world';
import { PARTIES, type Party } from '../evening/parties';
import { Waiter } from '../evening/waiter';
import { it, type TillPage } from '../till-page';

const PATIENCE = { timeout: 60_000 };

/** What the guests' banks know: on both terminals, the money that really went. */
const charged = ({ devices, cloud }: World): number[] => [
  ...devices.cardTerminals
    .get('porto-pos')!
    .journal.filter(({ ends }) => ends === 'approved')
    .map(({ amountCents }) => amountCents),
  ...[...cloud.state.cardCloudRequests]
    .filter(({ end }) => end?.ends === 'approved')
    .map(({ amountCents }) => amountCents),
];

/** The next party pays its covers by card. */
async function sell(till: TillPage, party: Party): Promise<void> {
  const waiter = new Waiter(till);
  await waiter.seat(party);
  await waiter.tap('Carta');
}

/** The till shows the tables again. */
const isPaid = (till: TillPage) => till.button('Al banco').waitFor(PATIENCE);

async function stopWaiting(till: TillPage): Promise<void> {
  await till.button('L’esito non arriva?').click(PATIENCE);
  await till.button('Chiedi l’esito').click();
}

const openAlert = (till: TillPage, label: string) => till.button(new RegExp(`^Avvisi: ${label}`)).click(PATIENCE);

async function recordCharge(till: TillPage): Promise<void> {
  await till.button('Registra incasso').click();
  await till.button('Registra incasso').waitFor({ state: 'detached' });
  // Unless the till has left the table with it.
  await till.page.keyboard.press('Escape');
}

async function recordLateCharge(till: TillPage): Promise<void> {
  await openAlert(till, 'Carta non registrata');
  await recordCharge(till);
}

/** The guest has the terminal's receipt in their hand. */
async function sayItWentThrough(till: TillPage): Promise<void> {
  await openAlert(till, 'Carta da chiarire');
  await till.button('Sì, è andato a buon fine').click();
  await till.button('Confermo').click();
  await recordCharge(till);
}

async function payAtTheTerminal(till: TillPage, { devices }: World): Promise<void> {
  const { next } = devices.cardTerminals.get('porto-pos')!;
  await till.start();

  next({ ends: 'approved', afterMs: 500 });
  await sell(till, PARTIES[0]!);
  await isPaid(till);

  next({ ends: 'approved', says: 'cut' });
  await sell(till, PARTIES[1]!);
  await till.text('Pagamento in sospeso').waitFor();
  await till.button('Chiudi').click();
  await sayItWentThrough(till);
  await isPaid(till);

  next({ ends: 'approved', afterMs: 2000 });
  await sell(till, PARTIES[2]!);
  await till.text('Aspetto l’esito dal terminale…').waitFor();
  await till.restart();
  await sayItWentThrough(till);

  next({ ends: 'approved', afterMs: 30_000 });
  await sell(till, PARTIES[3]!);
  await stopWaiting(till);
  await till.text('Pagamento in sospeso').waitFor(PATIENCE);
  await till.button('Chiudi').click();
  await recordLateCharge(till);
  await isPaid(till);

  next({ ends: 'canceled', afterMs: 18_000 });
  await sell(till, PARTIES[4]!);
  await stopWaiting(till);
  await till.text('Non pagato sul terminale').waitFor(PATIENCE);
  await till.button('Chiudi').click();
  next({ ends: 'approved' });
  await till.button('Carta').click();
  await isPaid(till);
}

/** The bar prints its own receipts. */
async function bringFiscalPrinter({ cloud: { state } }: World): Promise<void> {
  const printer = await startFiscalPrinter({ serialNumber: '99MEY020001' });
  onTestFinished(() => printer.stop());
  const terminalId = 'porto-cassa-2';
  state.fiscalPrinters.put({ ...state.fiscalPrinters.get('porto-rt')!, id: 'bar-rt', port: printer.port, terminalId });
}

async function payThroughTheCloud(till: TillPage, { cloud, faults }: World): Promise<void> {
  const next = (plan: Parameters<typeof planCloudCard>[2]) => planCloudCard(cloud, 'pos-cloud', plan);
  await till.signIn('marta');
  await till.chooseTill('Cassa bar');

  next({ ends: 'approved', afterMs: 500 });
  faults.next({ kind: 'lost' }, 'PosRequestCardCloudPayment');
  await sell(till, PARTIES[5]!);
  await isPaid(till);

  next({ ends: 'approved', afterMs: 2000 });
  await sell(till, PARTIES[6]!);
  await till.text('Richiesta inviata').waitFor();
  till.network = 'off';
  await till.restart();
  till.network = 'on';
  await till.button('Apri la cassa').click();
  await recordLateCharge(till);

  next({ ends: 'approved', afterMs: 25_000 });
  await sell(till, PARTIES[7]!);
  await stopWaiting(till);
  await till.text('Pagamento in sospeso').waitFor(PATIENCE);
  await till.button('Chiudi').click();
  await recordLateCharge(till);
  await isPaid(till);
}

it('charges each guest once, and records every charge', { timeout: 300_000 }, async ({ openTill, world }) => {
  await bringFiscalPrinter(world);
  const [hall, bar] = [await openTill(), await openTill()];
  await Promise.all([payAtTheTerminal(hall, world), payThroughTheCloud(bar, world)]);

  const { orders, payments } = world.cloud.state;
  const recorded = () => [...payments].map(({ amountCents }) => amountCents).sort();
  await expect.poll(recorded, PATIENCE).toEqual(charged(world).sort());
  const unpaid = () => [...orders].filter(({ status }) => status !== 'closed').map(({ tableId }) => tableId);
  await expect.poll(unpaid, PATIENCE).toEqual([]);
});

it('has a colleague say what became of a card where whoever is asked may take no money any more', async ({
  openTill,
  world,
}) => {
  const { grants, payments } = world.cloud.state;
  const till = await openTill();
  await till.start();
  world.devices.cardTerminals.get('porto-pos')!.next({ ends: 'approved', says: 'cut' });
  await sell(till, PARTIES[0]!);
  await till.text('Pagamento in sospeso').waitFor(PATIENCE);
  await till.button('Chiudi').click();
  const marta = grants.get('marta-porto')!;
  grants.put({ ...marta, permissions: marta.permissions.filter((key) => key !== 'payment.write') });
  till.network = 'off';
  till.network = 'on';
  await till.button('Carta').waitFor({ state: 'detached' });

  await openAlert(till, 'Carta da chiarire');
  await till.button('Sì, è andato a buon fine').click();
  await till.button('Confermo').click();
  await till.text('Marta non può decidere di questo incasso').waitFor();
  await till.button('Aggiungi account').click();
  await till.signIn('elisa');
  await till.button('Registra incasso').click();
  await till.button('Elisa Repetto').click();
  await till.page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
  await till.button('Autorizza').click();
  await expect.poll(() => [...payments].map(({ method }) => method), PATIENCE).toEqual(['card']);
});
