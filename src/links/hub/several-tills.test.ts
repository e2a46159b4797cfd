/*
 * Two tills of one location, the counter and the bar, sell while lines, devices and the hub role
 * change under them, and the paper in the simulated printers is compared with what was sold.
 * World, tills and the count of tables are shared, so the tests depend on their order, and each
 * starts from the hub the one before left. The counter is the hub until the old hub is killed for
 * good; from then on it is the bar. Most checks poll, as sales travel through the cloud and the
 * broker in the background.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startWorld, type World } from '../../../dev/world';
import { onCloudNews } from '../../api/cloud-line';
import { PosClaimTerminalDocument, PosTransferLocationHubDocument } from '../../api/operations/orders/claims';
import { standstillAlerts } from '../../hub/alerts/standstill-alerts';
import { log } from '../../platform/log';
import { ledgerEntry } from '../../print/ledger/ledger-reads';
import { noteTakeOver, writeTerminalClaimLost } from '../../store/settings/session-choice';
import { presenceHeardOf, type HubPresenceSample } from '../hub-presence';
import type { HubDeps } from './hub-deps';
import { openLinkedTill, PIZZA_CENTS, type LinkedTill } from './several-tills-fixture';
import { standstillForHandhelds } from './status/standstill';

const COUNTER = 'porto-cassa-1';
const BAR = 'porto-cassa-2';

let world: World;
let counter: LinkedTill;
let bar: LinkedTill;
beforeAll(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  world = await startWorld();
  counter = await openLinkedTill(world, COUNTER);
  bar = await openLinkedTill(world, BAR);
  // Opening a till doesn't wait for its link, and a sale or command sent before both are
  // subscribed would test something else.
  await vi.waitFor(() => expect([counter, bar].map(isLinked)).toEqual([true, true]));
});
// Reads the variables at the end, so the tills that the last test puts in their place are the ones
// stopped, before the world they talk to.
afterAll(async () => {
  for (const till of [counter, bar]) till.kill();
  await world.stop();
});

const isLinked = (till: LinkedTill) => till.hub().state.get().terminalCommands === 'subscribed';
const drivesPrinters = (till: LinkedTill) => till.hub().getHubDeps()!.isFiscalHub();
/**
 * The receiving till asks for the transfer and reconnects; the one that loses the role isn't told
 * here and has to hear it from the cloud. The ids follow from comparing with the current counter,
 * so pass the shared variables, not a spare.
 */
async function move(from: LinkedTill, to: LinkedTill): Promise<void> {
  const [fromTerminalId, toTerminalId] = from === counter ? [COUNTER, BAR] : [BAR, COUNTER];
  const input = { locationId: 'porto', fromTerminalId, toTerminalId, roles: ['fiscal', 'orderTicket'] };
  await to.executor.execute(PosTransferLocationHubDocument, { input } as never);
  to.manager.reconnectNow('hub-transferred');
}
/** Somebody takes the till for the device, from whichever has it. */
async function claim(terminalId: string, deviceId: string): Promise<void> {
  const input = { locationId: 'porto', terminalId, deviceId, deviceLabel: deviceId, takeOver: true };
  // Goes over the bar's executor, because the counter's line may be cut when its place is taken.
  // It is used even after the bar was killed.
  await bar.executor.execute(PosClaimTerminalDocument, { input });
}
const rt = () => world.devices.fiscalPrinters.get('porto-rt')!;

/** Each has one pizza more than the one before, one sheet and one receipt. */
let tables = 0;
/**
 * Table n buys n pizzas, so its receipt is recognisable by its total alone.
 */
const serve = (till: LinkedTill) => till.serveTable(++tables);
/**
 * Totals turn back into table numbers: 2250 / 750 is table 3. They are sorted because receipts may
 * come out in another order than they were sold.
 */
const paper = () => ({
  sheets: [...world.devices.ticketPrinters.values()].flatMap(({ sheets }) => sheets).length,
  receipts: rt()
    .memory.documents.map(({ receipt }) => receipt.totalCents / PIZZA_CENTS)
    .toSorted((one, other) => one - other),
});
/**
 * After three tables the receipts must be exactly [1, 2, 3]: a lost one leaves a gap, a double
 * shows as [1, 2, 2, 3]. The paper is compared again once the cloud has no jobs left, to catch a
 * copy that comes late.
 */
async function allIsOut(): Promise<void> {
  const receipts = Array.from({ length: tables }, (_, index) => index + 1);
  await expect.poll(paper).toEqual({ sheets: tables, receipts });
  // The cloud has heard of everything, and sends nothing again.
  await expect.poll(() => world.cloud.state.printJobs.size).toBe(0);
  expect(paper()).toEqual({ sheets: tables, receipts });
}

// The faults are set before the sale so that they hit its messages. Two of them are armed twice,
// since a table sends both a sheet and a receipt to the hub.
it.each<[name: string, happens: () => unknown]>([
  ['nothing happens', () => {}],
  ['what the hub says is lost', () => [1, 2].forEach(world.broker.faults.loseNextAck)],
  ['everything comes twice', () => [1, 2].forEach(world.broker.faults.doubleNextMessage)],
  ['the hub loses its line', () => world.broker.faults.cut(COUNTER)],
])('prints at the hub, once, what another till sells: %s', async (_name, happens) => {
  happens();
  serve(bar);
  await allIsOut();
});

it('does what the cloud asks once, and answers each time', async () => {
  const clean = (commandId: string) => world.broker.commandHub('porto', { commandId, type: 'delete_completed' });
  const answer = await clean('first');
  // The four sales before this are completed, so the first cleaning deletes 4. The same command id
  // gets the same answer again although nothing is left; a new id really runs and finds 0.
  expect(answer).toEqual({ commandId: 'first', type: 'delete_completed', ok: true, deleted: tables });
  expect(await clean('first')).toEqual(answer);
  expect(await clean('second')).toMatchObject({ deleted: 0 });
  expect(await world.broker.commandHub('porto', { type: 'dance' })).toMatchObject({ type: 'unknown', ok: false });
  const refused = { ok: false, error: 'questa cassa non guida nessuna RT' };
  // The bar isn't the hub and has no fiscal printer of its own, so it must refuse the report
  // rather than stay silent.
  expect(await world.broker.commandTill('porto', BAR, { kind: 'fiscal_report_x' })).toMatchObject(refused);
  expect(world.broker.hubStatus('porto')).toMatchObject({ emissions: { needsCheck: 0 } });
});

it('says at every till and handheld that the hub’s printing is paused, and where to resume it', async () => {
  const at = (hub: HubDeps | null, presence: HubPresenceSample | null) =>
    standstillAlerts({ db: bar.db, locationId: 'porto', hub, presence });
  const heardBy = ({ hub, election }: LinkedTill) => [hub().getHubDeps(), election.presence.get()] as const;
  // A handheld has no hub of its own. It gets the standstill its till works out, dressed as a
  // presence, and must arrive at the same alert.
  const atHandheldOf = (till: LinkedTill) => {
    const standstill = standstillForHandhelds(...heardBy(till), Date.now());
    return at(null, standstill && presenceHeardOf(standstill, Date.now()));
  };
  // Three views of one pause: the bar from the hub's presence, the bar's handheld through the bar,
  // and the counter's handheld from the hub itself.
  const told = () => [at(...heardBy(bar)), atHandheldOf(bar), atHandheldOf(counter)];
  expect(told()).toEqual([[], [], []]);
  await world.broker.commandHub('porto', { commandId: 'pause', type: 'pause_queue' });
  const text = expect.stringMatching(/^Sulla cassa «.+» la stampa è in pausa.*«Riprendi»/);
  const paused = [{ label: 'Stampa in pausa', text }];
  await expect.poll(told).toMatchObject([paused, paused, paused]);
  await world.broker.commandHub('porto', { commandId: 'resume', type: 'resume_queue' });
  await expect.poll(told).toEqual([[], [], []]);
});

it('prints what the hub had taken when it died', async () => {
  // It has the jobs, and none is on paper yet.
  counter.stack().queue.pause();
  const paymentId = serve(bar);
  await expect.poll(() => ledgerEntry(counter.db, paymentId)?.status).toBe('queued');
  counter.kill();
  // This sale finds no hub. After the restart the first receipt has to come from the hub's ledger
  // and this one from the cloud.
  serve(bar);
  counter.start();
  await allIsOut();
});

it('prints at the hub what the printer of another till could not', async () => {
  const { fiscalPrinters } = world.cloud.state;
  // A copy of the real printer under another id, assigned to the bar and on a port where it
  // doesn't answer. The bar learns of it only by reading the catalogue again.
  fiscalPrinters.put({ ...fiscalPrinters.get('porto-rt')!, id: 'broken', port: 9, terminalId: BAR });
  await bar.readCatalogue();
  const paymentId = serve(bar);
  // The bar must have taken the job itself before it can hand it over. The rerouting is then
  // polled until it reports one document moved.
  await expect.poll(() => world.cloud.state.printJobs.get(paymentId)?.isTaken).toBe(true);
  await expect
    .poll(() => bar.stack().receipts.reroute([paymentId]))
    .toEqual({ ok: true, text: '1 documento passato all’hub' });
  await allIsOut();
  // Without this the bar would go on sending later sales to the broken printer.
  fiscalPrinters.delete('broken');
  await bar.readCatalogue();
});

it('tells a hub at once that another till has become it, and back', async () => {
  // There and back, so the counter is the hub again for the next test. After each move the till
  // that lost the role sells, and its paper has to come from the new hub.
  for (const [from, to] of [
    [counter, bar],
    [bar, counter],
  ] as const) {
    await move(from, to);
    await expect.poll(() => [from, to].map((till) => till.hub().state.get().role)).toEqual(['terminal', 'hub']);
    await expect.poll(() => [from, to].map(isLinked)).toEqual([true, true]);
    await expect.poll(() => [from, to].map(drivesPrinters)).toEqual([false, true]);
    serve(from);
    await allIsOut();
  }
});

it('prints nothing twice that the hub sold and printed without a line', async () => {
  // Requests to the cloud and the broker connection fail separately, so both are cut. The hub goes
  // on printing from its own queue.
  counter.line.isCut = true;
  world.broker.faults.cut(COUNTER);
  serve(counter);
  serve(counter);
  await expect.poll(() => paper().receipts.length).toBe(tables);
  // The counter can't hear that it lost the role. Its two payments reach the cloud only when the
  // bar is already the hub, which must not print them again.
  await move(counter, bar);
  await expect.poll(() => drivesPrinters(bar)).toBe(true);
  // Counted before the line returns, to see exactly the two offline payments arrive.
  const mended = world.cloud.state.payments.size;

  counter.line.isCut = false;
  counter.manager.reconnectNow('line-back');
  counter.app().engine.kick();
  await expect.poll(() => world.cloud.state.payments.size).toBe(mended + 2);
  await allIsOut();
  await expect.poll(() => drivesPrinters(counter)).toBe(false);
  // It asks for what it leaves to the hub now: its guests don't wait for a report that never comes.
  serve(counter);
  await allIsOut();

  await move(bar, counter);
  await expect.poll(() => drivesPrinters(counter)).toBe(true);
  await expect.poll(() => isLinked(counter)).toBe(true);
  await expect.poll(() => drivesPrinters(bar)).toBe(false);
});

it('prints nothing twice that a device sold without a line before another took its place, nor when it comes back', async () => {
  counter.line.isCut = true;
  world.broker.faults.cut(COUNTER);
  serve(counter);
  await expect.poll(() => paper().receipts.length).toBe(tables);
  await claim(COUNTER, 'spare');
  // The same terminal on another device, with an empty database: it knows nothing of what the
  // counter printed offline.
  const spare = await openLinkedTill(world, COUNTER, 'spare');
  await expect.poll(() => isLinked(spare)).toBe(true);
  serve(spare);

  counter.line.isCut = false;
  counter.manager.reconnectNow('line-back');
  counter.app().engine.kick();
  // The label is the device id that claim() sent, so it names who holds the till now.
  await expect.poll(() => counter.manager.state.get().claimLost).toMatchObject({ deviceLabel: 'spare' });
  writeTerminalClaimLost(counter.db, true);
  // Whoever still pays here is owed a receipt by the other.
  serve(counter);
  await allIsOut();

  // Everything goes back to the first device for the tests that follow. The id has to be the one
  // openLinkedTill() gives by default, or the claim would go to a stranger.
  spare.kill();
  await claim(COUNTER, `${COUNTER} device`);
  noteTakeOver(counter.db, new Date().toISOString());
  counter.manager.resumeAfterClaim();
  await expect.poll(() => isLinked(counter)).toBe(true);
});

it('prints at the new hub what the old one never took', async () => {
  counter.kill();
  // Until the broker has noticed the end, the sale could still be sent to the old hub.
  await expect.poll(() => world.broker.isConnected(COUNTER)).toBe(false);
  serve(bar);
  // Its sheet and its receipt, whatever else it asks of the hub.
  await expect.poll(() => world.cloud.state.printJobs.size).toBeGreaterThanOrEqual(2);
  await move(counter, bar);
  await allIsOut();
  await expect.poll(() => bar.hub().state.get()).toMatchObject({ role: 'hub', commands: 'subscribed' });

  // The old hub comes back with the catalogue of before.
  counter.start();
  await expect.poll(() => drivesPrinters(counter)).toBe(false);
  await expect.poll(() => isLinked(counter)).toBe(true);
  serve(counter);
  await allIsOut();
  await expect.poll(() => counter.hub().state.get()).toMatchObject({ role: 'terminal', commands: 'idle' });
});

it('asks again for news that it couldn’t read, which the cloud tells once', async () => {
  const again = vi.fn();
  const stop = onCloudNews(again);
  // Printing and hub service hold the executor object and meet the failing method; the sync engine
  // was given the function itself at start and isn't touched.
  const cut = vi.spyOn(counter.executor, 'execute').mockRejectedValue(new TypeError('fetch failed'));
  counter.hub().getHubDeps()!.onCatalogChanged();
  await vi.waitFor(() => expect(again).toHaveBeenCalledOnce());
  cut.mockRestore();
  stop();
});

it('prints at the tablet that took the hub’s place, once, what had waited on the old one, which is another till now', async () => {
  // Keeps the old tablet's database and stack at hand, because bar is assigned anew below.
  const { db, stack } = bar;
  stack().queue.pause();
  // Both receipts wait in the bar's ledger, one sold there and one at the counter, when the
  // tablets change places.
  const paymentIds = [serve(bar), serve(counter)];
  const had = () => paymentIds.map((id) => ledgerEntry(db, id)?.status);
  await expect.poll(had).toEqual(['queued', 'queued']);
  for (const till of [bar, counter]) till.kill();
  // The printer had asked for paper in the middle of it.
  db.run(`UPDATE print_ledger SET status = 'printing' WHERE id = ?`, [paymentIds[0]!]);

  await claim(BAR, 'spare');
  await claim(COUNTER, 'old');
  // The new bar starts with an empty database, while the old tablet becomes the counter and brings
  // its ledger along.
  bar = await openLinkedTill(world, BAR, 'spare');
  counter = await openLinkedTill(world, COUNTER, 'old', db);
  await expect.poll(() => [bar, counter].map(isLinked)).toEqual([true, true]);
  // The receipt caught in the middle of printing may be on paper, so somebody has to look. The
  // other surely isn't, and fails because this till no longer drives the printer.
  await expect.poll(had).toEqual(['needs_check', 'failed']);

  const { ledger, receipts } = counter.stack();
  // Stands for somebody saying that nothing came out. Queued again, it fails here like the other,
  // and then both can be passed to the hub.
  ledger.markQueued(paymentIds[0]!);
  await expect.poll(had).toEqual(['failed', 'failed']);
  const moved = { ok: true, text: expect.stringMatching(/^2 documenti passati all’hub: resta/) };
  await expect.poll(() => receipts.reroute(paymentIds)).toEqual(moved);
  await allIsOut();
  // Nothing is left to settle, and the old ledger knows that both were printed elsewhere.
  expect(await receipts.reconcile()).toBe(0);
  expect(had()).toEqual(['completed', 'completed']);
});
