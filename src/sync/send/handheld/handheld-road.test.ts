/*
 * Runs the handheld's send road between a scripted mother till and a test cloud, and checks who
 * gets a command, in which order, and what becomes of it in the outbox. Gestures and the till's
 * helpers fill the queue; `pass` hands the present heads to the road once, and `drain` repeats
 * that until no head is left. The tests steer her through `isUp`, `answer` and `beforeAnswer`,
 * which the link reads at the moment of a call, and find in `forwarded` what reached her. The
 * choice of route is also tested on its own, without a database.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { signedBy } from '../../../../dev/cloud/ask-as';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { noteCloudLine } from '../../../api/cloud-line';
import type { IdTokenResult } from '../../../api/id-token';
import { productPick } from '../../../menu/product-pick';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import { readOpenOrders, readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { asUserId } from '../../../store/permissions/ids';
import { writePersonId } from '../../../store/settings/operator';
import { writeSessionChoice } from '../../../store/settings/session-choice';
import { doSubmitOrder } from '../../gestures/kitchen/submit-order';
import { doAddOrderItem } from '../../gestures/lines/add-item';
import { doUpdateItemQuantity } from '../../gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../../gestures/lines/remove-item';
import { doSetOrderNote } from '../../gestures/lines/notes';
import { doCancelOrder } from '../../gestures/order/order-life';
import { reviseUnsent } from '../../outbox/queue/command-moves';
import { setMakerReader, withSigner } from '../../outbox/queue/enqueue';
import { nextSendable } from '../../outbox/queue/next-sendable';
import { readCommand } from '../../outbox/queue/outbox-queries';
import type { SyncRoad } from '../../engine/sync-engine';
import { hasHeldSnapshot, holdPushedSnapshot } from '../../snapshots/held-snapshots';
import { snapshotOf } from '../../snapshots/snapshot-fixtures';
import { roundHeads } from '../send-passes';
import { openTillWithCloud, type TillWithCloud } from '../till-fixture';
import type { ForwardedCommand, HandheldLink, MotherAnswer } from './forwarded-command';
import { handheldRoad } from './handheld-road';
import { tellInHerPlace } from './in-her-place';
import { routeFor, type RouteFacts } from './route-for';

let till: TillWithCloud;
let forwarded: ForwardedCommand[];
let answer: MotherAnswer;
let road: SyncRoad;
let isUp: boolean;
/**
 * Runs while a command is on its way to her, so that a test can change the queue in the middle of
 * a pass.
 */
let beforeAnswer: () => void;

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  till = openTillWithCloud();
  writeSessionChoice(till.db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu', mode: 'handheld' });
  forwarded = [];
  answer = { result: 'accepted' };
  isUp = true;
  beforeAnswer = () => {};
  // The link closes over the variables, not their values: a test may set `isUp` or `answer`
  // between two passes and keep the same road.
  const link: HandheldLink = {
    async send(command) {
      forwarded.push(command);
      beforeAnswer();
      return answer;
    },
    isUp: () => isUp,
    // Since she knows every order here, the road has no snapshot to hand over; the table for
    // `routeFor` below covers that case.
    knowsOrder: () => true,
  };
  road = handheldRoad({ link, actorUserId: () => 'luca', productPrice: productPick });
});

/**
 * The heads are read anew for each pass but stay fixed within it, so a command that comes back to
 * the queue meanwhile isn't among them.
 */
const pass = () => road(till.sender, till.db, roundHeads(till.db));
/**
 * It ends when the queue is empty, so a command that has to stay there would keep it looping:
 * tests that expect one to wait call `pass` instead.
 */
const drain = async () => {
  while (roundHeads(till.db).length > 0) await pass();
};

const snapshot = { id: 'known to the cloud' } as ReturnType<RouteFacts['serverSnapshot']>;
// `adopt` is left out where the cloud is the way. An order known to nobody gives null, as does one
// that she knows: in neither case is there a snapshot for her to take over.
it.each<[kind: string, orderId: string | null, linked: string, via: string, adopt?: unknown]>([
  ['addOrderItem', 'known to the mother', 'linked', 'mother', null],
  ['addOrderItem', 'known to the cloud', 'linked', 'mother', snapshot],
  ['addOrderItem', 'known to nobody', 'linked', 'mother', null],
  ['createOrder', 'known to nobody', 'linked', 'mother', null],
  ['addOrderItem', null, 'linked', 'server'],
  ['recordPayment', 'known to the mother', 'linked', 'server'],
  ['addOrderItem', 'known to the mother', 'alone', 'server'],
])('sends %s of an order %s, %s, to the %s', (kind, orderId, linked, via, adopt) => {
  const facts: RouteFacts = {
    isLinked: linked === 'linked',
    motherKnows: (id) => id === 'known to the mother',
    serverSnapshot: (id) => (id === snapshot!.id ? snapshot : null),
  };
  expect(routeFor({ kind, orderId }, facts)).toEqual(via === 'mother' ? { via, adopt } : { via });
});

it('hands the mother till what she can do, with the product as it was sold here, and the cloud the rest', async () => {
  const { db } = till;
  await syncCatalog(executorAs(till.cloud, 'marta'), db, 'porto');
  const orderId = till.open();
  const price = { unitPriceCents: 100, vatRateBasisPoints: 1000 };
  const olives = { optionId: 'aggiunte-add-olive', productId: 'olive-100', name: 'Olive', ...price };
  // Same option but for an id that the downloaded menu doesn't have: it must be missing from the
  // line that she gets.
  const gone = { ...olives, optionId: 'gone from the menu' };
  const pizza = { productId: 'margherita', name: 'Margherita', ...price, unitPriceCents: 750 };
  doAddOrderItem(db, { orderId, ...pizza, quantity: 1, modifiers: [olives, gone] });
  await drain();
  expect(forwarded.map(({ kind, actorUserId }) => [kind, actorUserId])).toEqual([
    ['createOrder', 'luca'],
    ['addOrderItem', 'luca'],
  ]);
  const { productId: _productId, ...sold } = pizza;
  // The line carries the 750 cents at which the pizza was sold and keeps the olives alone of the
  // two options.
  expect(forwarded[1]!.line).toEqual({ ...sold, parentHasOwnPrice: true, modifiers: [olives] });

  till.pay(orderId);
  const { viaServer, ...all } = await pass();
  // The two tallies are equal when the pass sent nothing to the mother till: a payment isn't hers
  // to take, though she is up.
  expect(viaServer).toEqual(all);
  expect(till.calls.map(({ operation, options: { timeoutMs } }) => [operation, timeoutMs])).toEqual([
    ['RecordPayment', 10_000],
  ]);
});

it('names whoever made a gesture, not who has taken over since', async () => {
  const orderId = till.open();
  await drain();
  // The maker is noted when the gesture is made. By the time of the pass nobody is the maker and
  // luca is at work, yet the account noted with the command still leads to marta.
  setMakerReader(() => 'account of marta');
  writePersonId(till.db, asUserId('account of marta'), 'marta');
  till.add(orderId);
  setMakerReader(() => null);
  await pass();
  expect(forwarded.at(-1)).toMatchObject({ kind: 'addOrderItem', actorUserId: 'marta' });
});

// The rule column tells apart what the state alone doesn't: a notice about the printing leaves the
// command done, with a rule beside it. Of the two refusals, one keeps the command flagged and the
// other discards it.
it.each<[MotherAnswer, outcome: string, state: string, rule: string | null]>([
  ['unreachable', 'unanswered', 'pending', null],
  [{ result: 'accepted' }, 'sent', 'done', null],
  [{ result: 'accepted', notice: 'Manca la carta' }, 'sent', 'done', 'lan_print_notice'],
  [{ result: 'duplicate', orderId: null }, 'sent', 'done', null],
  [{ result: 'refused', reason: 'not_forwardable' }, 'flagged', 'flagged', 'lan_not_forwardable'],
  [{ result: 'refused', reason: 'order_not_open' }, 'flagged', 'discarded', 'order_not_open'],
])('settles a command by what the mother till says of it: %o', async (said, outcome, state, rule) => {
  const { db } = till;
  const orderId = till.open();
  await drain();
  till.add(orderId);
  const { id } = nextSendable(db)[0]!;
  // Held beforehand, so that the last check can tell whether settling the command let go of it.
  holdPushedSnapshot(db, snapshotOf(orderId));
  answer = said;
  // Zero on the cloud's side shows that her answer alone settled it. Even when she can't be
  // reached, the command isn't passed on to the cloud in that pass, and no attempt is counted.
  expect(await pass()).toMatchObject({ [outcome]: 1, viaServer: { [outcome]: 0 } });
  expect(readCommand(db, id)).toMatchObject({ state, attempts: 0 });
  expect(db.all('SELECT rule FROM outbox_command WHERE id = ?', [id])).toEqual([{ rule }]);
  expect(readOrder(db, orderId)!.status).toBe(state === 'discarded' ? 'closed' : 'open');
  // The held snapshot outlives a command that is still pending or flagged, and goes once the
  // command is done or discarded.
  expect(hasHeldSnapshot(db, orderId)).toBe(state === 'pending' || state === 'flagged');
});

it('tells the cloud what the mother till can’t place, and the lines that she took before', async () => {
  const { db, cloud } = till;
  const orderId = till.open();
  // With her away, the opening goes to the cloud. The dish goes to her afterwards, so the cloud
  // knows the order but not the line.
  isUp = false;
  await drain();
  isUp = true;
  const dishId = till.add(orderId);
  await drain();
  expect(cloud.state.orderLines.get(dishId)).toBeUndefined();
  // Her refusal turns the new quantity over to the cloud, which can't change a line it hasn't
  // heard of: the dish is told first, then the quantity goes from 1 to 3.
  answer = { result: 'refused', reason: 'invalid' };
  doUpdateItemQuantity(db, dishId, 3);
  await drain();
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ quantity: 3 });
});

it.each([
  ['an order that she can’t open', 'invalid', false],
  ['a dish of an order that she doesn’t know', 'unknown_order', true],
] as const)('gives up nothing of %s before the cloud has answered', async (_what, reason, isOpened) => {
  const { db, cloud, faults } = till;
  const orderId = till.open();
  isUp = false;
  if (isOpened) await drain();
  isUp = true;
  const dishId = till.add(orderId);
  doSubmitOrder(db, orderId);
  answer = { result: 'refused', reason };
  // The cloud's answer is cut off just after her refusal. Flagging the command at that point would
  // stop the dishes behind it, so it has to count as unanswered and stay in the queue.
  faults.next({ kind: 'cut' });
  expect(await pass()).toMatchObject({ unanswered: 1, flagged: 0 });
  answer = { result: 'accepted' };
  isUp = false;
  await drain();
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ status: 'fired' });
});

it('tells the cloud of a dish on the house that the mother till took, also when the two agree on the bill', async () => {
  const { db, cloud } = till;
  const orderId = till.open();
  isUp = false;
  await drain();
  isUp = true;
  // At a price of 0 the dish leaves the total as it was, so the bills agree although the cloud
  // lacks the dish. The stored copy may then list it, and `tellOfLines` can't take that as proof
  // that the cloud knows it.
  const dishId = till.add(orderId, 0);
  await drain();
  isUp = false;
  doSetOrderNote(db, orderId, 'di fretta');
  await drain();
  doSubmitOrder(db, orderId);
  await drain();
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ status: 'fired' });
});

it('sends no dish to the kitchen that the cloud can’t hear of before its approver’s session is renewed', async () => {
  const { db, cloud, sender } = till;
  const orderId = till.open();
  isUp = false;
  await drain();
  isUp = true;
  const idToken = signedBy('marta').authorization!.slice('Bearer '.length);
  sender.signerToken = async () => ({ status: 'ok', idToken });
  const dishId = withSigner('marta', () => till.add(orderId));
  await drain();
  isUp = false;
  // The dish carries marta's signature and can't be told again without her token. The submit has
  // to wait for it, or the cloud would pass the dish over.
  sender.signerToken = async () => ({ status: 'unavailable' });
  doSubmitOrder(db, orderId);
  await pass();
  expect(nextSendable(db)).toHaveLength(1);
  sender.signerToken = async () => ({ status: 'ok', idToken });
  await drain();
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ status: 'fired' });
});

it('sends no dish to the kitchen before the cloud hears of it, when the mother till is given up meanwhile', async () => {
  const { db, cloud, sender } = till;
  const orderId = till.open();
  isUp = false;
  await drain();
  isUp = true;
  const dishId = till.add(orderId);
  await drain();
  isUp = false;
  doSubmitOrder(db, orderId);
  const { execute } = sender;
  // The first call of the submit asks the cloud for the order. Giving her up at that moment puts
  // the dish back in the queue ahead of the submit, which must then step back although it was the
  // head when the pass began.
  sender.execute = async (...asked) => {
    tellInHerPlace(db, orderId);
    return execute(...asked);
  };
  await drain();
  expect(cloud.state.orderLines.get(dishId)).toMatchObject({ status: 'fired' });
});

it('hands another mother till the dishes first that come back while she takes another order', async () => {
  const { db } = till;
  const [other, orderId] = [till.open(), till.open()];
  till.add(orderId);
  await drain();
  forwarded = [];
  till.add(other);
  doSubmitOrder(db, orderId);
  // The submit is already among the heads of this pass when the opening and the dish of its order
  // come back before it. Sent as planned, it would reach the new mother till before the order it
  // belongs to.
  beforeAnswer = () => void tellInHerPlace(db, orderId);
  await pass();
  beforeAnswer = () => {};
  await drain();
  const kinds = forwarded.filter((command) => command.orderId === orderId).map(({ kind }) => kind);
  expect(kinds).toEqual(['createOrder', 'addOrderItem', 'submitOrder']);
});

it('joins its order with the one that the mother till has at the table', async () => {
  const { db } = till;
  const hers = till.open();
  await drain();
  till.add(hers);
  const mine = till.open('porto-tavolo-1');
  till.add(mine);
  answer = { result: 'merged', orderId: hers };
  await pass();
  answer = { result: 'accepted' };
  await drain();
  expect(readOpenOrders(db, 'porto').map(({ id }) => id)).toEqual([hers]);
  expect(readItems(db, hers)).toHaveLength(2);
  // The dish was queued under the id of the order that was merged away: both the command and its
  // variables must name hers by the time it leaves.
  expect(forwarded.at(-1)).toMatchObject({ kind: 'addOrderItem', orderId: hers, variables: { orderId: hers } });
});

it('takes no part of the guests’ order who have the table of one that was given up', async () => {
  const { db } = till;
  const hers = till.open();
  await drain();
  const mine = till.open('porto-tavolo-1');
  doCancelOrder(db, mine);
  answer = { result: 'merged', orderId: hers };
  await pass();
  answer = { result: 'accepted' };
  await drain();
  const [opening, end] = forwarded.slice(-2);
  // Opened again under its own id but at no table, the order can't be merged a second time. The
  // cancellation then ends that order and leaves hers open.
  expect(opening).toMatchObject({ kind: 'createOrder', orderId: mine, variables: { id: mine, tableId: null } });
  expect(end).toMatchObject({ kind: 'cancelOrder', orderId: mine });
  expect(readOpenOrders(db, 'porto').map(({ id }) => id)).toEqual([hers]);
});

it("says what a gesture has corrected while the approver's session was renewed", async () => {
  const { db } = till;
  const orderId = till.open();
  await drain();
  withSigner('marta', () => doSetOrderNote(db, orderId, 'di fretta'));
  const { id, variables } = nextSendable(db)[0]!;
  // The correction arrives while the road waits for the token, so variables read before that wait
  // would send the old note.
  till.sender.signerToken = async () => {
    reviseUnsent(db, id, { ...JSON.parse(variables), note: 'compleanno' });
    return { status: 'ok', idToken: 'signed' };
  };
  await pass();
  expect(forwarded.at(-1)).toMatchObject({ variables: { note: 'compleanno' }, signerToken: 'signed' });
});

// An undefined token means that the maker signed for himself; an empty one tells her that somebody
// else did, whose token can't be had.
it.each<[session: IdTokenResult['status'], whose: string, signerToken: string | undefined]>([
  ['unavailable', 'luca', undefined],
  ['unavailable', 'marta', ''],
  ['noSession', 'marta', ''],
])('lets the kitchen wait for no signature that can’t be had: %s, %s', async (status, signer, signerToken) => {
  const { db, sender } = till;
  const orderId = till.open();
  const dishId = till.add(orderId);
  doSubmitOrder(db, orderId);
  await drain();
  forwarded = [];
  noteCloudLine(false);
  sender.signerToken = async () => ({ status }) as IdTokenResult;
  setMakerReader(() => 'luca');
  withSigner(signer, () => doRemoveOrderItem(db, { orderId, itemId: dishId }));
  till.add(orderId);
  doSubmitOrder(db, orderId);
  // A fixed number of passes ends even if a command is stuck, and the check on the kinds then
  // shows which one.
  for (let passes = 0; passes < 5; passes += 1) await pass();
  expect(forwarded.map(({ kind }) => kind)).toEqual(['removeOrderItem', 'addOrderItem', 'submitOrder']);
  expect(forwarded[0]!.signerToken).toBe(signerToken);
});
