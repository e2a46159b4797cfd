import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { CommandKind } from '../../domain/commands/command-kinds';
import type { JsonObject } from '../../domain/json';
import { receiptOf } from '../../print/fiscal/fiscal-fixtures';
import { recordJob } from '../../print/ledger/record-job';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { addOrder } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import { retryFlagged } from '../../sync/outbox/queue/command-moves';
import { queued } from '../../sync/outbox/queue/outbox-fixture';
import { unsentCount, type FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { noteOutcomeSeen } from '../../sync/outbox/queue/unseen-outcomes';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { outcomeTroubles } from './outcome-troubles';
import { asksForCustomer } from './payment-question';
import { paymentAnswers } from './stuck-answers';
import { SyncDesk } from './sync-desk';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

function openDesk(onDisk?: LocalDb) {
  const till = openTillWithCloud(onDisk);
  const engine = createSyncEngine(till.sender, till.db);
  const desk = new SyncDesk(till.db, engine, 'porto', async () => ({ message: null, layout: null }));
  return { ...till, engine, desk, shown: desk.state.get };
}

/** An order with three dishes, the second of which the cloud has refused for good. */
async function openStuckTill() {
  const till = openDesk();
  const { faults, engine, shown } = till;
  const orderId = till.open();
  const lines = [till.add(orderId)];
  engine.start();
  const unfollow = till.desk.follow();
  const served = () => till.serverOrder(orderId)?.items.map(({ id }) => lines.indexOf(id) + 1);
  await expect.poll(served).toEqual([1]);

  faults.next({ kind: 'refused', code: 'ORDERS_VALIDATION_ERROR', rule: 'item_price_invalid' }, 'AddOrderItem');
  lines.push(till.add(orderId), till.add(orderId));
  engine.kick();
  await expect.poll(() => shown().stuck).toHaveLength(1);
  const close = () => {
    unfollow();
    engine.stop();
  };
  return { ...till, served, close, stuck: shown().stuck[0]! };
}

type StuckTill = Awaited<ReturnType<typeof openStuckTill>>;

it.each<{ answer: string; settle(till: StuckTill): void; served: number[] }>([
  {
    answer: 'has the gesture sent again',
    settle: ({ desk, stuck }) => desk.retry(stuck),
    served: [1, 2, 3],
  },
  {
    answer: 'gives the gesture up',
    settle({ desk, stuck }) {
      desk.askToDiscard(stuck);
      desk.discard();
    },
    served: [1, 3],
  },
  {
    answer: 'gives up what was sent again in the meantime',
    settle({ db, engine, desk, stuck }) {
      desk.askToDiscard(stuck);
      retryFlagged(db, stuck.id);
      desk.discard();
      desk.retry(stuck);
      engine.kick();
    },
    served: [1, 2, 3],
  },
])('an order goes on when somebody $answer', async ({ settle, served }) => {
  const till = await openStuckTill();
  settle(till);
  expect(till.shown()).toMatchObject({ stuck: [], discarding: null, status: { flagged: 0 } });
  await expect.poll(till.served).toEqual(served);
  await expect.poll(() => till.shown().status).toMatchObject({ pending: 0, lastError: null });
  till.close();
});

it('asks again when more would go with an order than somebody has read', () => {
  const { db, desk, shown, open, add } = openDesk();
  const orderId = open();
  db.run(`UPDATE outbox_command SET state = 'flagged', last_error = 'invalid_quantity'`);
  const unfollow = desk.follow();
  desk.askToDiscard(shown().stuck[0]!);
  const { along } = shown().discarding!.scope;
  add(orderId);
  desk.discard();
  expect(shown().discarding?.scope.along).toBe(along + 1);
  desk.discard();
  expect(shown()).toMatchObject({ stuck: [], discarding: null });
  unfollow();
});

it('offers for money only what leaves the cloud equal to drawer and receipt', async () => {
  const { db, engine, desk, shown, open, add, pay, faults, serverPayments } = openDesk();
  engine.start();
  const unfollow = desk.follow();
  const ask = async () => {
    const orderId = open();
    add(orderId);
    faults.next({ kind: 'refused', code: 'PAYMENTS_VALIDATION_ERROR', rule: 'item_already_paid' }, 'RecordPayment');
    pay(orderId);
    engine.kick();
    await expect.poll(() => shown().stuck).toHaveLength(1);
    return { orderId, question: shown().stuck[0]! };
  };
  const answer = (question: FlaggedCommand, label: string) => {
    const answers = paymentAnswers(desk, question);
    expect(answers.map((way) => way.label)).toEqual(['Tieni i soldi', 'Rendi i soldi']);
    answers.find((way) => way.label === label)!.act(question);
  };

  const kept = await ask();
  answer(kept.question, 'Tieni i soldi');
  await expect.poll(() => serverPayments(kept.orderId)).toMatchObject([{ amountCents: 750 }]);

  const returned = await ask();
  answer(returned.question, 'Rendi i soldi');
  expect(shown().returning).toEqual(returned.question);
  desk.returnMoney();
  expect(shown()).toMatchObject({
    stuck: [],
    returning: null,
    settled: { text: expect.stringMatching(/^I soldi tornano/) },
  });
  await expect.poll(() => unsentCount(db)).toBe(0);
  expect(serverPayments(returned.orderId)).toEqual([]);
  // The window is closed, and opened again at another table.
  desk.forget();
  expect(shown().settled).toBeNull();
  unfollow();
  engine.stop();
});

it('records money for an invoice on a closed bill as soon as somebody has chosen another customer', async () => {
  const { db, engine, desk, shown, open, add, pay, faults, serverOrder, serverPayments } = openDesk();
  const rule = 'invoice_to_follow_requires_fiscal_id';
  faults.next({ kind: 'refused', code: 'PAYMENTS_VALIDATION_ERROR', rule }, 'RecordPayment');
  engine.start();
  const unfollow = desk.follow();
  const orderId = open();
  add(orderId);
  pay(orderId);
  engine.kick();
  await expect.poll(() => shown().stuck).toHaveLength(1);
  const [question] = shown().stuck;
  expect([asksForCustomer(question!), readOrder(db, orderId)!.status]).toEqual([true, 'closed']);
  desk.payFor(question!, 'cliente-1');
  await expect.poll(() => unsentCount(db)).toBe(0);
  expect(serverPayments(orderId)).toMatchObject([{ amountCents: 750 }]);
  expect(serverOrder(orderId)).toMatchObject({ status: 'closed', customerId: 'cliente-1' });
  unfollow();
  engine.stop();
});

it('keeps a question that the disk had no room to settle, and says so', () => {
  const disk = new FailingDisk();
  const { db, desk, shown } = openDesk(openTillDb(':memory:', undefined, disk.open));
  queued(db, 'order', { state: 'flagged', rule: 'invalid_quantity' });
  const unfollow = desk.follow();
  disk.fill();
  desk.retry(shown().stuck[0]!);
  expect(shown()).toMatchObject({ stuck: [{}], settled: { text: expect.stringMatching(/^Non ancora/) } });
  disk.clear();
  desk.retry(shown().stuck[0]!);
  expect(shown()).toMatchObject({ stuck: [], settled: null });
  unfollow();
});

it('says where the receipt can be voided of money that goes back from what was a till', () => {
  const { db, desk, shown } = openDesk();
  const variables = { idempotencyKey: 'paid' };
  queued(db, 'order', { kind: 'recordPayment', state: 'flagged', rule: 'item_already_paid', variables });
  recordJob(db, receiptOf('paid'));
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu', mode: 'handheld' });
  const unfollow = desk.follow();
  desk.askToReturn(shown().stuck[0]!);
  desk.returnMoney();
  expect(shown()).toMatchObject({
    stuck: [{}],
    settled: { text: expect.stringMatching(/usa di nuovo .* come cassa\.$/) },
  });
  unfollow();
});

it('says nothing of the guest who had their money back once other money is kept', () => {
  const { db, desk, shown } = openDesk();
  desk.state.patch({ settled: { text: 'I soldi tornano al cliente: €7,50.', tone: 'success' } });
  queued(db, 'order', { kind: 'recordPayment', state: 'flagged', rule: 'item_already_paid' });
  const unfollow = desk.follow();
  desk.keepMoney(shown().stuck[0]!);
  expect(shown()).toMatchObject({ stuck: [], settled: null });
  unfollow();
});

it('tells of a refused move until somebody has seen to it, wherever they did', async () => {
  const { db, desk, shown, open } = openDesk();
  const unfollow = desk.follow();
  const id = queued(db, open(), { kind: 'moveOrderToTable', state: 'discarded', rule: 'table_occupied' });
  await expect.poll(() => shown().notes).toMatchObject([{ kind: 'refused' }]);
  noteOutcomeSeen(db, id);
  await expect.poll(() => shown().notes).toEqual([]);
  unfollow();
});

it('tells for ten minutes of what calls for nobody, and of the rest for as long as it takes', async () => {
  const { db, desk, shown } = openDesk();
  addOrder(db, 'order', { status: 'closed' });
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const outcome = (kind: CommandKind, variables: object, ageMs: number, rule = 'order_not_open') => {
    const updatedAt = new Date(Date.now() - ageMs).toISOString();
    queued(db, 'order', { kind, state: 'discarded', rule, variables: variables as JsonObject, updatedAt });
  };
  outcome('updateOrderItem', { id: 'dish', note: 'ben cotta' }, 86_400_000);
  outcome('setOrderNote', { note: 'compleanno' }, 180_000);
  outcome('setOrderPeople', { people: 3 }, 240_000);
  outcome('submitOrder', {}, 240_000);
  outcome('removeOrderItem', { id: 'dish' }, 86_400_000);
  const unfollow = desk.follow();
  const texts = () => [shown().notes, shown().trifles].map((troubles) => troubles.map(({ what }) => what));
  expect(texts()).toEqual([['rimozione di una riga'], ["nota dell'ordine, numero di coperti, invio dell'ordine"]]);
  expect(outcomeTroubles(db)).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(420_000);
  expect(texts()[1]).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(250);
  expect(texts()).toEqual([['rimozione di una riga'], []]);
  unfollow();
});
