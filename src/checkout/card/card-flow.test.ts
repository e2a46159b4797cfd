import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { startCardTerminal } from '../../../dev/devices/card-terminal/card-terminal';
import type { CardPlan } from '../../../dev/devices/card-terminal/plan';
import { cardAlerts, raiseCardAlert, readCardAlert } from '../../card/alerts/card-alert';
import { unregisteredCardTxs } from '../../card/alerts/unregistered-card-txs';
import { recentTxs } from '../../card/ledger/card-tx';
import { beginCardTx } from '../../card/ledger/card-tx-moves';
import { heldLine } from '../../card/terminal/open-lines';
import { NO_TROUBLES, troubleBoard } from '../../links/troubles/trouble-board';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { readCardTerminals, readTerminals } from '../../store/catalogue/readers/tills';
import type { CatalogTerminal } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { orderPaymentHistory } from '../../store/payments/payment-history';
import { readOrderPayments } from '../../store/payments/local-payment';
import { adoptServerOrderId } from '../../sync/cloud-ids/order-id-adoption';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { Checkout } from '../dialog/checkout';
import { openCheckout } from '../services/checkout-fixture';
import { chargeCard } from './charge-card';

type Facts = Partial<CatalogTerminal>;

function changeTill(db: LocalDb, facts: Facts): void {
  const tills = readTerminals(db, 'porto').map((till) => ({ id: till.id, payload: { ...till, ...facts } }));
  replaceCatalog(db, 'terminal', 'porto', tills, '');
}

/** An order of 20 euros that is paid by card, at a terminal of its own. */
async function payByCard(plan: CardPlan | null, till: Facts = {}) {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  const terminal = await startCardTerminal();
  onTestFinished(() => terminal.stop());
  if (plan) terminal.next(plan);
  const fixture = await openCheckout();
  const { db, services } = fixture;
  const devices = readCardTerminals(db, 'porto').map((pos) => ({
    id: pos.id,
    payload: { ...pos, port: terminal.port },
  }));
  replaceCatalog(db, 'cardTerminal', 'porto', devices, '');
  changeTill(db, till);

  const orderId = fixture.open();
  fixture.sell(orderId, 'Focaccia', 2000);
  const register = { onClose: vi.fn(), onChanged: vi.fn(), onPrebillDiscard: vi.fn() };
  const host = { db, locationId: 'porto', services, ...register };
  const checkout = new Checkout({ orderId, quick: null }, host);
  checkout.pickMethod('card');
  const stage = () => checkout.getState().stage;
  return {
    ...fixture,
    ...register,
    orderId,
    terminal,
    host,
    checkout,
    stage,
    press: () => checkout.confirm(checkout.view()),
    isAt: (expected: object) => vi.waitFor(() => expect(stage()).toMatchObject(expected)),
    taken: () => readOrderPayments(db, orderId).map(({ method, amountCents }) => [method, amountCents]),
  };
}

beforeEach(() => cardAlerts.set([]));

it('records what the terminal has charged, once', async () => {
  const { db, press, taken, onClose, terminal, orderId } = await payByCard({ ends: 'approved', afterMs: 50 });
  press();
  press();
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(taken()).toEqual([['card', 2000]]);
  expect(terminal.journal).toMatchObject([{ amountCents: 2000 }]);
  expect(readOrderPayments(db, orderId)[0]!.id).toBe(recentTxs(db, 1)[0]!.id);
});

it.each<[CardPlan, object]>([
  [{ ends: 'declined' }, { title: 'Pagamento rifiutato', canRetry: true }],
  [
    { ends: 'approved', says: 'cut' },
    { title: 'Pagamento in sospeso', canRetry: false },
  ],
])('records nothing after %o', async (plan, stopped) => {
  const { press, isAt, taken } = await payByCard(plan);
  press();
  await isAt({ kind: 'stopped', ...stopped });
  expect(taken()).toEqual([]);
});

it('a payment that ends when another order is in front closes nothing there, and tells its end all the same', async () => {
  const { press, checkout, taken, onClose } = await payByCard({ ends: 'approved', afterMs: 50 });
  press();
  checkout.leave();
  await vi.waitFor(() => expect(taken()).toEqual([['card', 2000]]));
  expect(onClose).not.toHaveBeenCalled();

  const other = await payByCard({ ends: 'approved', says: 'cut' });
  other.press();
  other.checkout.leave();
  await vi.waitFor(() => expect(cardAlerts.get()).toMatchObject([{ title: 'Pagamento in sospeso · Ordine al banco' }]));
});

it('a refused card stays told until somebody has read it, whatever is opened meanwhile', async () => {
  const { press, isAt, checkout, host } = await payByCard({ ends: 'declined' });
  press();
  await isAt({ kind: 'stopped' });
  checkout.serve(host, false);
  raiseCardAlert({ title: 'Another', body: '' });
  const titles = () => cardAlerts.get().map(({ title }) => title);
  expect(titles()).toEqual(['Pagamento rifiutato · Ordine al banco', 'Another']);
  readCardAlert(cardAlerts.get()[0]!);
  expect(titles()).toEqual(['Another']);

  const read = await payByCard({ ends: 'declined' });
  read.press();
  await read.isAt({ kind: 'stopped' });
  read.checkout.close();
  read.checkout.serve(read.host, false);
  expect(titles()).toEqual(['Another']);
});

it('what is ordered while the guest pays stays to be paid', async () => {
  const { db, press, sell, orderId, taken, onClose, services } = await payByCard({ ends: 'approved', afterMs: 100 });
  press();
  sell(orderId, 'Caffè', 300);
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(taken()).toEqual([['card', 2000]]);
  expect(services.remainingCents(orderId, 2300)).toBe(300);
  expect(orderPaymentHistory(db, orderId)).toMatchObject([{ mode: 'custom', amountCents: 2000 }]);
});

it('what was charged for a dish stands as an amount when the dish is taken back meanwhile', async () => {
  const { db, press, sell, orderId, checkout, onClose } = await payByCard({ ends: 'approved', afterMs: 100 });
  const [{ id }] = readItems(db, orderId) as [WorkOrderItem];
  sell(orderId, 'Torta', 3000);
  checkout.editAmount(() => ({ mode: 'items', items: [{ orderItemId: id, quantity: 1 }] }));
  press();
  doRemoveOrderItem(db, { orderId, itemId: id });
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(orderPaymentHistory(db, orderId)).toMatchObject([{ mode: 'custom', amountCents: 2000 }]);
});

it('what was charged beyond the bill is left to a person', async () => {
  const { db, press, services, request, orderId, isAt, taken } = await payByCard({ ends: 'approved', afterMs: 100 });
  press();
  services.recordPayment(request(orderId, { mode: 'custom', amountInput: '5' }));
  await isAt({ kind: 'stopped', title: 'Incasso da sistemare', canRetry: false });
  expect(taken()).toEqual([['cash', 500]]);
  expect(unregisteredCardTxs(db)).toMatchObject([{ tx: { amountCents: 2000 } }]);
});

it('records a payment that goes through after nobody waited for it any longer', async () => {
  const { press, checkout, isAt, taken, onClose } = await payByCard({ ends: 'approved', afterMs: 300 });
  press();
  await isAt({ kind: 'card', progress: 'awaiting_result' });
  checkout.card.stopWaiting();
  await isAt({ kind: 'card_verdict', verdict: 'paid', nextPart: false });
  expect(taken()).toEqual([['card', 2000]]);
  checkout.goOn(false);
  expect(onClose).toHaveBeenCalledOnce();
});

it('takes nothing again while a card is at the terminal, nor unseen when it may have paid', async () => {
  const { checkout, host, orderId, press, isAt, sell } = await payByCard({
    ends: 'approved',
    says: 'cut',
    afterMs: 300,
  });
  press();
  await isAt({ kind: 'card', progress: 'awaiting_result' });
  checkout.leave();
  const again = new Checkout({ orderId, quick: 'cash' }, host);
  const view = () => again.view();
  expect(view().reason).toContain('è ancora al terminale');
  sell(orderId, 'Caffè', 300);
  again.editAmount(() => ({ mode: 'custom', amountInput: '3' }));
  expect([view().reason, again.confirmsItself(view())]).toEqual([null, true]);

  await isAt({ kind: 'stopped', title: 'Pagamento in sospeso' });
  expect(view().cardNotice).toMatch(/^Una carta può aver già pagato questo conto \(€20,00 delle/);
  expect([view().reason, again.confirmsItself(view())]).toEqual([null, false]);
});

it('takes no money with one tap on a bill that a card may have paid at another till', async () => {
  const { checkout: whole, host, orderId } = await payByCard(null);
  const charge = { id: 'there', orderId, guest: 'Tavolo 4', amountCents: 1200, what: 'una carta', why: null };
  const checkout = new Checkout({ orderId, quick: 'cash' }, host);
  const isTakenAtOnce = () => checkout.confirmsItself(checkout.view());
  const seen = whole.view();
  expect(isTakenAtOnce()).toBe(true);
  troubleBoard().patch({ known: [{ kind: 'payment', concerns: null, ...charge }] });
  expect(isTakenAtOnce()).toBe(false);
  expect(checkout.view().cardNotice).toMatch(/^Tavolo 4: una carta di €12,00 può aver già pagato/);
  // Whoever had the window open before reads it first, too.
  whole.pickMethod('cash');
  whole.confirm(seen);
  expect(readOrderPayments(host.db, orderId)).toEqual([]);
  troubleBoard().set(NO_TROUBLES);
  expect(isTakenAtOnce()).toBe(true);
});

it('charges no second card for an order whose first one went through while it waited for the terminal', async () => {
  const { press, checkout, host, orderId, isAt, taken, terminal } = await payByCard({ ends: 'approved', afterMs: 300 });
  press();
  await isAt({ kind: 'card', progress: 'awaiting_result' });
  checkout.card.stopWaiting();
  checkout.leave();
  await vi.waitFor(() => expect(heldLine(readCardTerminals(host.db, 'porto')[0]!.id)).not.toBeNull());
  const again = new Checkout({ orderId, quick: null }, host);
  again.pickMethod('card');
  again.confirm(again.view());
  await vi.waitFor(() =>
    expect(again.getState().stage).toMatchObject({ kind: 'stopped', title: 'La carta di prima è passata' }),
  );
  await vi.waitFor(() => expect(taken()).toEqual([['card', 2000]]));
  expect(terminal.journal).toHaveLength(1);
});

it('a terminal out of reach can be tried again, or keyed by hand, once', async () => {
  const { db, press, checkout, isAt, taken } = await payByCard(null);
  const [pos] = readCardTerminals(db, 'porto');
  replaceCatalog(db, 'cardTerminal', 'porto', [{ id: pos!.id, payload: { ...pos!, port: 1 } }], '');
  press();
  await isAt({ kind: 'unreachable' });
  checkout.card.tryAgain();
  await isAt({ kind: 'unreachable' });
  checkout.card.recordByHand();
  checkout.card.recordByHand();
  expect(taken()).toEqual([['card', 2000]]);
});

it.each([
  { others: '20', told: { title: 'Ordine già chiuso', canRetry: false } },
  { others: '5', told: { title: 'Incasso da sistemare', canRetry: true } },
])('charges no card at the second try when €$others were paid elsewhere before it', async ({ others, told }) => {
  const { db, press, checkout, isAt, services, request, orderId, terminal } = await payByCard(null);
  await terminal.stop();
  press();
  await isAt({ kind: 'unreachable' });
  services.recordPayment(request(orderId, { mode: 'custom', amountInput: others }));
  checkout.card.tryAgain();
  await isAt({ kind: 'stopped', ...told });
  expect(recentTxs(db, 2)).toHaveLength(1);
});

it('a second try is for the order under the name that the cloud has given it since', async () => {
  const { db, press, checkout, isAt, orderId, terminal } = await payByCard({ ends: 'approved', says: 'cut' });
  const [pos] = readCardTerminals(db, 'porto');
  const listensOn = (port: number) =>
    replaceCatalog(db, 'cardTerminal', 'porto', [{ id: pos!.id, payload: { ...pos!, port } }], '');
  listensOn(1);
  press();
  await isAt({ kind: 'unreachable' });
  listensOn(terminal.port);
  db.transaction(() => adoptServerOrderId(db, orderId, 'renamed'));
  checkout.card.tryAgain();
  await isAt({ kind: 'stopped', title: 'Pagamento in sospeso' });
  expect(recentTxs(db, 1)).toMatchObject([{ orderId: 'renamed', state: 'unknown' }]);
});

it('a charge that can’t be looked up any more may have gone out, but the next one doesn’t', async () => {
  const { db, press, orderId, isAt, terminal } = await payByCard({ ends: 'approved', afterMs: 50 });
  press();
  await isAt({ kind: 'card', progress: 'awaiting_result' });
  db.exec('ALTER TABLE card_tx RENAME TO gone');
  await isAt({ kind: 'stopped', title: 'Pagamento in sospeso', canRetry: false });
  const next = { orderId, amountCents: 2000, orderRef: '', port: { kind: 'ecr17' } } as const;
  expect(await chargeCard(db, next)).toMatchObject({ title: 'Richiesta non partita', canRetry: true });
  expect(terminal.journal).toHaveLength(1);
});

it.each<[string, 'INSERT' | 'UPDATE', object]>([
  ['never began', 'INSERT', { title: 'Richiesta non partita', canRetry: true }],
  ['may have gone out', 'UPDATE', { title: 'Pagamento in sospeso', canRetry: false }],
])('a charge that broke down and %s', async (_how, write, stopped) => {
  const { db, press, isAt } = await payByCard({ ends: 'approved' });
  db.exec(`CREATE TRIGGER full_disk BEFORE ${write} ON card_tx BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  press();
  await isAt({ kind: 'stopped', ...stopped });
});

it('a till that doesn’t wait for the outcome records first', async () => {
  const { db, press, isAt, taken, onClose, checkout, terminal, orderId } = await payByCard(
    { ends: 'approved' },
    { requireCardOutcome: false },
  );
  const busy = beginCardTx(db, { posId: 'other', orderId: null, amountCents: 100 });
  press();
  await isAt({ kind: 'stopped', title: 'Terminale occupato' });
  expect(taken()).toEqual([]);

  db.run(`UPDATE card_tx SET state = 'aborted' WHERE id = ?`, [busy.ok ? busy.tx.id : '']);
  checkout.backToMethod();
  press();
  expect([taken(), onClose.mock.calls.length]).toEqual([[['card', 2000]], 1]);
  await vi.waitFor(() => expect(readOrderPayments(db, orderId)[0]!.cardTxId).toBe(recentTxs(db, 1)[0]!.id));
  expect([terminal.journal.length, unregisteredCardTxs(db)]).toEqual([1, []]);
});

it.each<[string, (till: Awaited<ReturnType<typeof payByCard>>) => unknown]>([
  ['the terminal is off', ({ terminal }) => terminal.stop()],
  [
    'the charge can’t be written down as sent',
    ({ db }) =>
      db.exec(
        `CREATE TRIGGER full BEFORE INSERT ON card_tx WHEN NEW.state = 'sent' BEGIN SELECT RAISE(ABORT, 'full'); END`,
      ),
  ],
])('says that the amount of a recorded payment never arrived when %s', async (_why, happens) => {
  const till = await payByCard(null, { requireCardOutcome: false });
  await happens(till);
  till.press();
  await vi.waitFor(() => expect(cardAlerts.get()).toMatchObject([{ title: 'Carta non addebitata · Ordine al banco' }]));
  expect(till.taken()).toEqual([['card', 2000]]);
});

it('a cloud terminal without the network is keyed by hand, if somebody says so', async () => {
  const { host, press, checkout, taken } = await payByCard(null, {
    amountExchangeMode: 'cloud',
    cardCloudDevice: { id: 'pos-cloud', name: 'POS sala', enabled: true },
  });
  host.services.online = false;
  press();
  const [alert] = cardAlerts.get();
  expect(alert).toMatchObject({ title: 'Scambio importo non possibile' });
  // The alert was cancelled, and the guest pays in cash.
  checkout.pickMethod('cash');
  press();
  alert!.onConfirm!();
  expect(taken()).toEqual([['cash', 2000]]);
});
