import { utf8ToBytes } from '@noble/hashes/utils.js';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { DiskError } from '../../../store/db/disk-error';
import { OPEN_ORDER_STATUS, readOpenOrders } from '../../../store/orders/work-order';
import { houseInstant } from '../../../store/server-clock';
import { localOrderSnapshot } from '../../../sync/snapshots/local-order-snapshot';
import type { OrderSnapshot } from '../../../sync/snapshots/order-snapshot';
import { MAX_LINE_BYTES } from '../wire/line-reader';
import type { Peer } from './peer';

const PUSH_DEBOUNCE_MS = 250;
/** How many orders are read before somebody else gets a turn. */
const BATCH = 10;
/** For what stands around the orders on their line. */
const ENVELOPE_BYTES = 1024;

interface FeedDeps {
  db: LocalDb;
  /** Null while nobody works at this till. */
  locationId(): string | null;
  linkedPeers(): Peer[];
}

/** Keeps the handhelds' orders as this till has them. */
export function createOrdersFeed({ db, locationId, linkedPeers }: FeedDeps) {
  const touched = new Set<string>();
  let pushTimer: ReturnType<typeof setTimeout> | undefined;
  let isStopped = false;
  /** What has changed since each list under way was begun. */
  const listings = new Set<Set<string>>();
  /** What each handheld that has had a whole list was last told of the orders that are open. */
  const told = new WeakMap<Peer, Map<string, string>>();

  function snapshotsOf(ids: Iterable<string>): OrderSnapshot[] {
    const askedAt = houseInstant();
    const here = locationId();
    return [...ids].flatMap((id) => {
      const snapshot = localOrderSnapshot(db, id, askedAt);
      return snapshot && snapshot.locationId === here ? [snapshot] : [];
    });
  }

  /** Signing a list takes a cheap tablet longer than all the rest, so nobody hears of an order twice as it was. */
  function send(peers: readonly Peer[], snapshots: OrderSnapshot[], isList: boolean): void {
    const words = new Map(snapshots.filter(isOpen).map((snapshot) => [snapshot.id, wordOf(snapshot)]));
    for (const peer of peers) {
      const known = told.get(peer);
      // Only a whole list takes an order away that nobody can tell of any more.
      if (isList && !(known && [...known.keys()].every((id) => words.has(id)))) {
        if (sendLines(peer, snapshots, true)) told.set(peer, new Map(words));
        continue;
      }
      const news = snapshots.filter(({ id }) => !known || !words.has(id) || known.get(id) !== words.get(id));
      if (news.length > 0) sendLines(peer, news, false);
      for (const { id } of news) {
        if (words.has(id)) known?.set(id, words.get(id)!);
        else known?.delete(id);
      }
    }
  }

  /** Answers whether it has left as a whole list. */
  function sendLines(peer: Peer, snapshots: OrderSnapshot[], isWhole: boolean): boolean {
    const lines = inLines(snapshots);
    // One that fits on no line is missing from the rest, and a handheld would close it.
    const complete = isWhole && lines[0] === snapshots;
    for (const line of lines) peer.send({ type: 'orders', snapshots: line, complete });
    return complete;
  }

  const openIds = () => readOpenOrders(db, locationId() ?? '').map(({ id }) => id);

  /** Tells handhelds of everything that is open, with turns for the others in between. */
  async function listOpenOrders(peers: readonly Peer[]): Promise<void> {
    const changed = new Set<string>();
    listings.add(changed);
    try {
      const read = new Map<string, OrderSnapshot>();
      const ids = openIds();
      for (let from = 0; from < ids.length; from += BATCH) {
        if (from > 0) await new Promise((resume) => setTimeout(resume, 0));
        if (isStopped || !peers.some((peer) => peer.isHeld())) return;
        for (const snapshot of snapshotsOf(ids.slice(from, from + BATCH))) read.set(snapshot.id, snapshot);
      }
      // Orders were opened and paid meanwhile. The handheld closes what the list lacks, so it has to be true as it leaves.
      const snapshots = openIds().flatMap((id) => {
        const before = changed.has(id) ? undefined : read.get(id);
        return before ? [before] : snapshotsOf([id]);
      });
      send(peers, snapshots, true);
    } finally {
      listings.delete(changed);
    }
  }

  function sendAll(peers: readonly Peer[]): void {
    if (peers.length === 0) return;
    listOpenOrders(peers).catch((error: unknown) => {
      log.error('madre: elenco degli ordini non inviato al palmare', error);
      // Linked and without orders it would show free tables.
      for (const peer of peers) peer.drop();
    });
  }

  function push(): void {
    const ids = [...touched];
    touched.clear();
    const peers = linkedPeers();
    if (isStopped || locationId() === null || peers.length === 0) return;
    send(peers, snapshotsOf(ids), false);
    // An order that the cloud has renamed stands on the handhelds under its old id too, until they hear what is open.
    const formerIds = ids.flatMap(formerIdOf);
    sendAll(peers.filter((peer) => formerIds.some((id) => told.get(peer)?.has(id))));
  }

  const formerIdOf = (orderId: string): string[] =>
    db
      .all<{ id: string }>('SELECT previous_id AS id FROM work_order WHERE id = ? AND previous_id <> id', [orderId])
      .map(({ id }) => id);

  function pushTouched(): void {
    pushTimer = undefined;
    const ids = [...touched];
    try {
      push();
    } catch (error) {
      log.error('madre: ordini cambiati non inviati ai palmari', error);
      if (error instanceof DiskError) touch(ids);
    }
  }

  /** Only notes the ids: it is called in the middle of the transactions that change the orders. */
  function touch(orderIds: readonly string[]): void {
    if (isStopped) return;
    for (const id of orderIds) {
      touched.add(id);
      for (const changed of listings) changed.add(id);
    }
    if (touched.size > 0) pushTimer ??= setTimeout(pushTouched, PUSH_DEBOUNCE_MS);
  }

  return {
    touch,
    /** Whoever sent a gesture passed over what it heard of the order meanwhile, and hears of it even if nothing changed. */
    tellAgain(orderId: string): void {
      for (const peer of linkedPeers()) if (told.get(peer)?.has(orderId)) told.get(peer)!.set(orderId, '');
      touch([orderId]);
    },
    sendAll,
    stop(): void {
      isStopped = true;
      clearTimeout(pushTimer);
    },
  };
}

const isOpen = ({ status }: OrderSnapshot) => status === OPEN_ORDER_STATUS;
const wordOf = (snapshot: OrderSnapshot) => JSON.stringify({ ...snapshot, askedAt: '' });

/** As many lines as the other end can take them in. */
function inLines(snapshots: OrderSnapshot[]): OrderSnapshot[][] {
  if (utf8ToBytes(JSON.stringify(snapshots)).length + ENVELOPE_BYTES <= MAX_LINE_BYTES) return [snapshots];
  if (snapshots.length === 1) {
    log.warn('madre: ordine troppo lungo per i palmari', { orderId: snapshots[0]!.id });
    return [];
  }
  const half = Math.ceil(snapshots.length / 2);
  return [...inLines(snapshots.slice(0, half)), ...inLines(snapshots.slice(half))];
}
