import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { signToken } from '../../../dev/cloud/sign-in/jwt';
import type { IdTokenResult } from '../../api/id-token';
import { AddOrderItemDocument } from '../../api/operations/orders/orders';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { discardCommandsWith, retryFlagged, reviseUnsent, takeBackDone } from '../outbox/queue/command-moves';
import { setMakerReader } from '../outbox/queue/enqueue';
import { queued, type Queued } from '../outbox/queue/outbox-fixture';
import { flaggedCommands, queuedInLane, readCommand } from '../outbox/queue/outbox-queries';
import { applyOrderSnapshots } from '../snapshots/apply-order-snapshots';
import { toSnapshot } from '../snapshots/to-snapshot';
import { sendOne } from './send-one';
import { roundHeads, sendAll } from './send-passes';
import { openTillWithCloud, type TillWithCloud } from './till-fixture';

beforeAll(() => loadAtRestKey(memoryKeyStore()));

let till: TillWithCloud;
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  till = openTillWithCloud();
});

const NOW = Date.parse('2026-03-01T12:00:00.000Z');
const tokenUntil = (ms: number) => signToken({ sub: 'marta', token_use: 'id', iat: 0, exp: ms / 1000 });
const stateOf = (id: string) =>
  till.db.all('SELECT state, attempts, rule, last_error AS lastError FROM outbox_command WHERE id = ?', [id])[0];

async function send(id: string, sender = till.sender) {
  return sendOne(sender, till.db, readCommand(till.db, id)!);
}

describe('a call says', () => {
  const token = tokenUntil(Date.now() + 60_000);
  it.each<[what: string, command: Queued, headers: object, asTill?: false]>([
    ['only its own id', { forwardingTerminalId: 'handheld-2' }, {}],
    [
      'whose gesture a handheld has handed on',
      { actorUserId: 'luca', forwardingTerminalId: 'handheld-2' },
      { 'x-on-behalf-of': 'luca', 'x-forwarding-terminal-id': 'handheld-2' },
      false,
    ],
    [
      'who signed it there',
      { actorUserId: 'luca', signerToken: token },
      { 'x-on-behalf-of': 'luca', 'x-till-signer-token': token },
    ],
  ])('%s', async (_, command, headers, tillPermissions) => {
    const id = queued(till.db, 'order', command);
    await send(id);
    expect(till.calls[0]!.options.headers).toEqual({ 'x-command-id': id, ...headers });
    expect(till.calls[0]!.options.tillPermissions).toBe(tillPermissions);
  });

  it('when a closing or a cancellation happened, and that a customer may be known', async () => {
    const occurredAt = '2026-03-01T20:00:00.000Z';
    const variables = { orderId: 'order', reconcile: { occurredAt: 'never' } };
    await send(queued(till.db, 'order', { kind: 'cancelOrder', occurredAt, variables }));
    expect(till.calls[0]!.input).toEqual({ orderId: 'order', reconcile: { occurredAt } });
  });
});

it.each([
  [{ kind: 'juggle' as never }, 'command_kind_unknown', 'unsendable: this till cannot send a "juggle" command'],
  [
    { variables: [] as never },
    'command_variables_unreadable',
    /^unsendable: the variables of command .* are not an object$/,
  ],
])('leaves %j to a person without asking the cloud', async (command, rule, lastError) => {
  const id = queued(till.db, 'order', command);
  expect(await send(id)).toBe('flagged');
  expect(stateOf(id)).toEqual({ state: 'flagged', attempts: 0, rule, lastError: expect.stringMatching(lastError) });
  expect(till.calls).toEqual([]);
});

describe('a gesture that somebody approved', () => {
  const flagged = (why: string) => ({
    state: 'flagged',
    rule: 'authorization_invalid',
    lastError: `authorization_invalid: ${why}`,
  });
  const waiting = (lastError: string) => ({ state: 'pending', attempts: 0, lastError });

  it.each<[session: IdTokenResult, atWork: string, after: object]>([
    [{ status: 'unavailable' }, 'luca', waiting('no answer while refreshing the signer session')],
    [{ status: 'rejected' }, 'marta', waiting('Not authenticated')],
    [{ status: 'noSession' }, 'marta', waiting('Not authenticated')],
  ])('stays here when their session is %j and %s is at work', async (session, atWork, after) => {
    const id = queued(till.db, 'order', { signerUserId: 'marta' });
    await send(id, { ...till.sender, signerToken: async () => session, activeUserId: () => atWork });
    expect(stateOf(id)).toMatchObject(after);
    expect(till.calls).toEqual([]);
  });

  it.each<[what: string, command: Queued]>([
    ['approved', { signerUserId: 'luca' }],
    ['made', {}],
  ])('leaves in the name of who %s it, or as anybody’s when they have left the till', async (_, command) => {
    const sessions = new Map<string, IdTokenResult>([['luca', { status: 'ok', idToken: 'luca’s token' }]]);
    const signerToken = async (userId: string) => sessions.get(userId) ?? ({ status: 'noSession' } as const);
    const sender = { ...till.sender, signerToken, activeUserId: () => 'marta' };
    setMakerReader(() => 'luca');
    const ids = ['a', 'b'].map((lane) => queued(till.db, lane, command));
    setMakerReader(() => 'marta');
    const own = queued(till.db, 'c');
    setMakerReader(() => null);
    await send(ids[0]!, sender);
    sessions.clear();
    for (const id of [ids[1]!, own]) await send(id, sender);
    const tokens = await Promise.all(till.calls.map(({ options }) => options.auth?.getIdToken()));
    expect(tokens).toEqual(['luca’s token', undefined, undefined]);
  });

  it('leaves with their token, as it stands by then', async () => {
    const ids = [queued(till.db, 'a', { signerUserId: 'marta' }), queued(till.db, 'b', { signerUserId: 'marta' })];
    const signerToken = async (): Promise<IdTokenResult> => {
      // The session is being renewed while somebody corrects one line and takes the other back.
      reviseUnsent(till.db, ids[0]!, { quantity: 2 });
      discardCommandsWith(till.db, [ids[1]!], 'folded');
      return { status: 'ok', idToken: 'the token' };
    };
    const tally = await sendAll({ ...till.sender, signerToken }, till.db);
    expect(till.calls.map(({ input }) => input)).toEqual([{ quantity: 2 }]);
    expect(await till.calls[0]!.options.auth!.getIdToken()).toBe('the token');
    expect(Object.values(tally).reduce((sum, count) => sum + count)).toBe(1);
  });

  it.each([
    ['', 'the forwarded signer token was erased when the command was flagged'],
    ['not.a.token', 'the forwarded signer token is not readable'],
    [signToken({ sub: 'marta' } as never), 'the forwarded signer token has no expiry'],
    [tokenUntil(NOW), 'the forwarded signer token has expired'],
  ])('on a handheld stays here with the signature %j', async (signerToken, why) => {
    vi.spyOn(Date, 'now').mockReturnValue(NOW);
    const id = queued(till.db, 'order', { actorUserId: 'luca', signerToken });
    expect(await send(id)).toBe('flagged');
    expect(stateOf(id)).toMatchObject(flagged(why));
    vi.mocked(Date.now).mockRestore();
  });
});

describe('an accepted order command', () => {
  /** Sends the next command of the order and lets the test change what comes back. */
  const answered = (change: object) =>
    sendAll(
      {
        async execute(document, variables, options) {
          const [answer] = Object.entries((await till.sender.execute(document, variables, options)) as object);
          return { [answer![0]]: { ...answer![1], ...change } } as never;
        },
      },
      till.db,
    );
  const order = (id: string) => readOrder(till.db, id);
  const sendWhole = async ({ db }: TillWithCloud) => {
    while (roundHeads(db).length > 0) await sendAll(till.sender, db);
  };

  it('confirms the order, and brings it wholly up to date once the cloud has heard everything', async () => {
    const id = till.open();
    till.add(id);
    await answered({ note: 'allergia' });
    expect(order(id)).toMatchObject({ displayNumber: '1', note: null });
    await answered({ note: 'allergia' });
    expect(order(id)).toMatchObject({ note: 'allergia' });
  });

  it('is not settled without what the cloud says of the order, should the app end right after', async () => {
    const id = till.open();
    const { transaction } = till.db;
    let nested = 0;
    let hasEnded = false;
    vi.spyOn(till.db, 'transaction').mockImplementation((body) => {
      if (hasEnded) throw new Error('the app has ended');
      nested += 1;
      const result = transaction(body);
      hasEnded = (nested -= 1) === 0;
      return result;
    });
    await answered({ note: 'allergia' });
    expect(order(id)).toMatchObject({ displayNumber: '1', note: 'allergia' });
  });

  it('gives order, lines and queue the id that the cloud has chosen', async () => {
    const id = till.open();
    till.add(id);
    await answered({ id: 'the cloud’s' });
    expect(order(id)).toBeNull();
    expect(readItems(till.db, 'the cloud’s')).toHaveLength(1);
    const [next] = queuedInLane(till.db, 'the cloud’s');
    expect(JSON.parse(next!.variables)).toMatchObject({ orderId: 'the cloud’s' });
  });

  it('mixes no two orders up', async () => {
    const [id, other] = [till.open(), till.open()];
    await answered({ id: other });
    expect(flaggedCommands(till.db)).toMatchObject([{ orderId: id, rule: 'order_id_diverged' }]);
    expect([order(id), order(other)]).toMatchObject([{ displayNumber: null }, { displayNumber: '2' }]);
  });

  it('lets nobody wait for a question about those who sat there before', async () => {
    const before = till.open('porto-tavolo-4');
    till.add(before);
    await sendWhole(till);
    till.pay(before);
    till.faults.next({ kind: 'refused', code: 'PAYMENTS_VALIDATION_ERROR', rule: 'payment_id_taken' }, 'RecordPayment');
    await sendWhole(till);
    const next = till.open('porto-tavolo-4');
    till.add(next);
    await sendWhole(till);

    expect(till.serverOrder(next)).toMatchObject({ status: 'open', totalCents: 750, tableId: null });
    expect(till.serverOrder(before)).toMatchObject({ status: 'open', paidCents: 0 });
    retryFlagged(till.db, flaggedCommands(till.db)[0]!.id);
    await sendWhole(till);
    expect(till.serverOrder(before)).toMatchObject({ status: 'closed', paidCents: 750 });
  });

  it('leaves the bill of those who sit where others have paid and left', async () => {
    const others = openTillWithCloud();
    const [gone, seated] = [till, others].map(({ open, add }) => {
      const id = open('porto-tavolo-4');
      add(id);
      return id;
    }) as [string, string];
    till.pay(gone);
    await sendWhole(others);
    await sendWhole(till);
    expect(till.serverOrder(gone)).toMatchObject({ status: 'closed', totalCents: 750, paidCents: 750 });
    expect(till.serverOrder(seated)).toMatchObject({ status: 'open', totalCents: 750, paidCents: 0 });
  });

  it('puts nothing that an earlier evening left behind on the bill of those who sit there now', async () => {
    const others = openTillWithCloud();
    const stale = till.open('porto-tavolo-4');
    till.add(stale);
    till.db.run(`UPDATE outbox_command SET occurred_at = '2026-02-20T20:00:00.000Z'`, []);
    const seated = others.open('porto-tavolo-4');
    others.add(seated);
    await sendWhole(others);
    await sendWhole(till);
    expect(till.serverOrder(seated)).toMatchObject({ totalCents: 750, tableId: 'porto-tavolo-4' });
    expect(till.serverOrder(stale)).toMatchObject({ status: 'open', totalCents: 750, tableId: null });
  });

  it.each([
    ['known', true],
    ['unknown', false],
  ])('leaves today’s guests their order when the cloud had it for an earlier one, %s here', async (_, isKnown) => {
    const stale = till.open('porto-tavolo-4');
    till.add(stale);
    const dish = queuedInLane(till.db, stale)[1]!;

    // The till broke, and a handheld told the dish again to another one, where it went to the order at that table.
    const others = openTillWithCloud();
    const earlier = others.open('porto-tavolo-4');
    await sendWhole(others);
    const input = { ...(JSON.parse(dish.variables) as object), orderId: earlier };
    await till.sender.execute(AddOrderItemDocument, { input }, { headers: { 'x-command-id': dish.id } });
    others.pay(earlier, 750);
    await sendWhole(others);
    const today = others.open('porto-tavolo-4');
    others.add(today);
    await sendWhole(others);

    if (isKnown) applyOrderSnapshots(till.db, [toSnapshot(till.serverOrder(earlier)!, new Date().toISOString())]);
    await sendWhole(till);
    expect(flaggedCommands(till.db)).toEqual([]);
    expect(order(today)).toMatchObject({ status: 'open', tableId: 'porto-tavolo-4' });
    expect(readItems(till.db, today)).toEqual(readItems(others.db, today));
  });

  it('tells nothing new when it comes twice, after others that changed the order', async () => {
    const id = till.open();
    const [opening] = queuedInLane(till.db, id);
    await answered({});
    till.add(id);
    await answered({});
    const before = [order(id), readItems(till.db, id)];
    takeBackDone(till.db, opening!.id);
    await answered({});
    expect([order(id), readItems(till.db, id)]).toEqual(before);
    expect(stateOf(opening!.id)).toMatchObject({ state: 'done' });
  });

  it('is sent again when its answer makes no sense', async () => {
    const id = till.open();
    const [opening] = queuedInLane(till.db, id);
    const before = order(id);
    await answered({ totalCents: null });
    expect(stateOf(opening!.id)).toMatchObject({ state: 'pending', attempts: 1 });
    expect(order(id)).toEqual(before);
    await answered({});
    expect(stateOf(opening!.id)).toMatchObject({ state: 'done' });
  });

  it('notes when till and cloud add up the order differently, until they agree', async () => {
    const divergences = () =>
      till.db.all('SELECT order_id, local_total_cents AS here, server_total_cents AS there FROM divergence');
    const id = till.open();
    till.add(id, 700);
    await answered({});
    expect(divergences()).toEqual([]);
    await answered({});
    expect(divergences()).toEqual([{ order_id: id, here: 700, there: 750 }]);
    till.add(id);
    await answered({});
    expect(divergences()).toEqual([]);
  });
});

it('takes a disk that stays full for no refusal of the money that the cloud has', async () => {
  const disk = new FailingDisk();
  till = openTillWithCloud(openTillDb(':memory:', undefined, disk.open));
  const orderId = till.open();
  till.add(orderId);
  while ((await sendAll(till.sender, till.db)).sent > 0);
  till.take(orderId, 750);
  const [payment] = queuedInLane(till.db, orderId);
  for (let round = 0; round < 25; round++) {
    disk.failNext(2, /UPDATE local_payment/);
    expect(await send(payment!.id)).toBe('unanswered');
  }
  expect(stateOf(payment!.id)).toMatchObject({ state: 'pending', attempts: 0 });
  expect(await send(payment!.id)).toBe('sent');
  expect(till.serverPayments(orderId)).toHaveLength(1);
});

it('marks the document of a reported receipt as known to the cloud', async () => {
  const markUploaded = vi.fn();
  const variables = { paymentId: 'cash', kind: 'void' };
  const id = queued(till.db, 'cash', { kind: 'recordPrintedReceipt', variables });
  const execute = async () => ({ recordPrintedReceipt: { id: 'receipt' } }) as never;
  await send(id, { execute, printLedger: { markUploaded } as never });
  expect(markUploaded).toHaveBeenCalledWith(till.db, { kind: 'void', subjectId: 'cash' });
  expect(stateOf(id)).toMatchObject({ state: 'done' });
});
