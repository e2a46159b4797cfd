import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DiskError } from '../../../store/db/disk-error';
import { openTillDb } from '../../../store/db/open-till';
import type { LocalDb } from '../../../store/local-db';
import { adoptServerOrderId } from '../../../sync/cloud-ids/order-id-adoption';
import { doAddFreeItem } from '../../../sync/gestures/prices/add-free-item';
import { doCloseOrder, doCreateOrder } from '../../../sync/gestures/order/order-life';
import type { MessageOf } from '../wire/lan-message';
import { MAX_LINE_BYTES } from '../wire/line-reader';
import { createOrdersFeed } from './orders-feed';
import type { Peer } from './peer';

let db: LocalDb;
let sent: MessageOf<'orders'>[];
let feed: ReturnType<typeof createOrdersFeed>;
const peer: Peer = {
  isHeld: () => true,
  isLinked: () => true,
  isTrusted: () => true,
  send: (message) => void sent.push(message as MessageOf<'orders'>),
  drop() {},
};

beforeEach(() => {
  vi.useFakeTimers();
  db = openTillDb(':memory:');
  sent = [];
  feed = createOrdersFeed({ db, locationId: () => 'porto', linkedPeers: () => [peer] });
});
afterEach(() => vi.useRealTimers());

const open = () => doCreateOrder(db, { locationId: 'porto', tableId: null, channel: 'dine_in', people: 0 });
const idsIn = ({ snapshots }: MessageOf<'orders'>) => snapshots.map(({ id }) => id).toSorted();

it('lists what is open when the list leaves, not when it was begun', async () => {
  const ids = Array.from({ length: 25 }, open);
  feed.sendAll([peer]);
  await vi.advanceTimersByTimeAsync(0);
  const opened = open();
  doCloseOrder(db, ids[0]!);
  doAddFreeItem(db, { orderId: ids[1]!, name: 'Polpo', unitPriceCents: 900, vatRateBasisPoints: 1000, quantity: 1 });
  feed.touch([opened, ids[0]!, ids[1]!]);
  await vi.advanceTimersByTimeAsync(10);
  expect(sent.map(({ complete }) => complete)).toEqual([true]);
  expect(idsIn(sent[0]!)).toEqual([...ids.slice(1), opened].toSorted());
  expect(sent[0]!.snapshots.find(({ id }) => id === ids[1])!.items).toHaveLength(1);
});

it('sends what has changed as soon as the disk lets it be read', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const orderId = open();
  vi.spyOn(db, 'all').mockImplementationOnce(() => {
    throw new DiskError('database table is locked');
  });
  feed.touch([orderId]);
  await vi.advanceTimersByTimeAsync(250);
  expect(sent).toEqual([]);
  await vi.advanceTimersByTimeAsync(250);
  expect(sent.map(idsIn)).toEqual([[orderId]]);
});

it('sends a full house in lines that a handheld can take', async () => {
  const ids = Array.from({ length: 5 }, open);
  const note = 'è'.repeat(120_000);
  for (const orderId of ids) {
    doAddFreeItem(db, { orderId, name: 'Polpo', unitPriceCents: 900, vatRateBasisPoints: 1000, quantity: 1, note });
  }
  feed.sendAll([peer]);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.length).toBeGreaterThan(1);
  expect(sent.flatMap(idsIn).toSorted()).toEqual(ids.toSorted());
  for (const message of sent) {
    expect(message.complete).toBe(false);
    expect(Buffer.byteLength(JSON.stringify(message))).toBeLessThan(MAX_LINE_BYTES);
  }
});

it('calls no list complete that lacks an order too long for its line', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const [tooLong, other] = [open(), open()];
  const note = 'x'.repeat(MAX_LINE_BYTES);
  doAddFreeItem(db, {
    orderId: tooLong,
    name: 'Polpo',
    unitPriceCents: 900,
    vatRateBasisPoints: 1000,
    quantity: 1,
    note,
  });
  feed.sendAll([peer]);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.map((message) => [message.complete, ...idsIn(message)])).toEqual([[false, other]]);
});

it('tells a handheld again only of what has changed, or that an order is there no more', async () => {
  const [changed, closed, same] = [open(), open(), open()];
  const list = async () => {
    sent = [];
    feed.sendAll([peer]);
    await vi.advanceTimersByTimeAsync(0);
    return sent.map((message) => [message.complete, ...idsIn(message)]);
  };
  expect(await list()).toEqual([[true, ...[changed, closed, same].toSorted()]]);
  expect(await list()).toEqual([]);
  // A reading of the cloud that broke off has told nobody.
  doAddFreeItem(db, { orderId: changed, name: 'Polpo', unitPriceCents: 900, vatRateBasisPoints: 1000, quantity: 1 });
  expect(await list()).toEqual([[false, changed]]);
  doCloseOrder(db, closed);
  expect(await list()).toEqual([[true, ...[changed, same].toSorted()]]);
  feed.touch([same]);
  await vi.advanceTimersByTimeAsync(300);
  feed.tellAgain(same);
  await vi.advanceTimersByTimeAsync(300);
  expect(sent.slice(1).map(idsIn)).toEqual([[same]]);
});

it('tells of a change once, and lets handhelds forget the old id of an order', async () => {
  const id = open();
  feed.sendAll([peer]);
  await vi.advanceTimersByTimeAsync(0);
  db.transaction(() => adoptServerOrderId(db, id, 'renamed'));
  for (let times = 0; times < 2; times++) {
    feed.touch(['renamed']);
    feed.touch(['renamed']);
    await vi.advanceTimersByTimeAsync(300);
  }
  expect(sent.map((message) => [message.complete, ...idsIn(message)])).toEqual([
    [true, id],
    [false, 'renamed'],
    [true, 'renamed'],
  ]);
});
