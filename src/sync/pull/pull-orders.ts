import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosChangedOrdersDocument,
  PosOpenOrdersDocument,
  PosOrderDocument,
  type ServerOrder,
} from '../../api/operations/orders/orders';
import { betweenFrames, type Pausable } from '../../store/catalogue/pauses';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { tillInstant } from '../../store/till-time';
import { noteOrdersTouched } from '../outbox/orders-touched';
import { applyOrderSnapshot, type AppliedSnapshots } from '../snapshots/apply-order-snapshots';
import { closeOrdersAbsent, openOrdersAbsent } from '../snapshots/close-orders-absent';
import { holdWhileBusy } from '../snapshots/held-snapshots';
import { toSnapshot } from '../snapshots/to-snapshot';
import { MAX_PAGES, PAGE_SIZE, readEveryPage } from './list-pages';

/** Changes reach the cloud's lists a little later than its clock says. */
export const DELTA_OVERLAP_MS = 30_000;

export interface PulledOrders extends AppliedSnapshots {
  /** Open here and no longer in the cloud. */
  closed: string[];
}

export interface OrdersPullResult extends PulledOrders {
  /** From when on the next pull has to ask for changes; null when this one didn't see everything. */
  serverTime: string | null;
}

/** One that breaks off has changed orders already, and the next one won't name them again. */
async function namingWhatChanged<Result>(pull: (result: AppliedSnapshots) => Promise<Result>): Promise<Result> {
  const result: AppliedSnapshots = { applied: [], skipped: [] };
  try {
    return await pull(result);
  } catch (error) {
    noteOrdersTouched(result.applied);
    throw error;
  }
}

/** Reads every open order of the location, and closes those that the cloud no longer has open. */
export const pullOpenOrders = (executor: GraphqlExecutor, db: LocalDb, locationId: string): Promise<OrdersPullResult> =>
  namingWhatChanged((result) => readOpenOrders(executor, db, locationId, result));

async function readOpenOrders(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  result: AppliedSnapshots,
): Promise<OrdersPullResult> {
  const startedAt = houseInstant();
  const listed = new Set<string>();
  let serverTime = null as string | null;
  const isWhole = await readEveryPage(async (after) => {
    const askedAt = tillInstant(db);
    const { ordersByLocation: page } = await executor.execute(PosOpenOrdersDocument, {
      locationId,
      first: PAGE_SIZE,
      after,
    });
    serverTime ??= page.serverTime;
    for (const { id } of page.nodes) listed.add(id);
    await applyOrders(db, page.nodes, askedAt, result);
    return page;
  });
  if (!isWhole) return { ...result, closed: [], serverTime: null };
  // Orders carry the cloud's time.
  const cutoff = serverTime ?? startedAt;
  const ended = await readHowTheyEnded(executor, db, locationId, listed, cutoff);
  const closed = closeOrdersAbsent(db, locationId, new Set([...listed, ...ended]), cutoff);
  return { ...result, closed: [...ended, ...closed], serverTime };
}

/** What was ordered and paid last may never have been in a list that this till has read. Answers the orders it was told. */
async function readHowTheyEnded(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  listed: ReadonlySet<string>,
  cutoff: string,
): Promise<string[]> {
  const told: string[] = [];
  const known = new Set(listed);
  // While one is read, the last gesture on another may reach the cloud: then that one is absent too.
  const nextAbsent = () => openOrdersAbsent(db, locationId, known, cutoff)[0];
  for (let order = nextAbsent(); order; order = nextAbsent()) {
    known.add(order.id);
    told.push(...(await pullOrder(executor, db, locationId, order.id)).applied);
  }
  return told;
}

/** Reads the orders that changed since the instant, closed ones included. */
export const pullOrdersChangedSince = (
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  since: string,
): Promise<OrdersPullResult> =>
  namingWhatChanged((result) => readChangedOrders(executor, db, locationId, since, result));

async function readChangedOrders(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  since: string,
  result: AppliedSnapshots,
): Promise<OrdersPullResult> {
  let updatedAfter = before(since, DELTA_OVERLAP_MS);
  let serverTime: string | null = null;
  for (let pages = 0; pages < MAX_PAGES; pages += 1) {
    const askedAt = tillInstant(db);
    const { ordersByLocation: page } = await executor.execute(PosChangedOrdersDocument, {
      locationId,
      first: PAGE_SIZE,
      updatedAfter,
    });
    serverTime ??= page.serverTime;
    await applyOrders(db, page.nodes, askedAt, result);
    const last = page.nodes.at(-1);
    if (!page.hasMore || !last) return { ...result, closed: [], serverTime };
    // Others may have changed in the last one's millisecond.
    const next = before(last.updatedAt, 1);
    if (next <= updatedAfter) break;
    updatedAfter = next;
  }
  return { ...result, closed: [], serverTime: null };
}

export async function pullOrder(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  orderId: string,
): Promise<AppliedSnapshots> {
  const askedAt = tillInstant(db);
  const { order } = await executor.execute(PosOrderDocument, { locationId, id: orderId });
  const result: AppliedSnapshots = { applied: [], skipped: [] };
  if (order) applyOrder(db, order, askedAt, result);
  return result;
}

const applyOrders = (db: LocalDb, orders: readonly ServerOrder[], askedAt: string, result: AppliedSnapshots) =>
  betweenFrames(applyingEach(db, orders, askedAt, result));

function* applyingEach(
  db: LocalDb,
  orders: readonly ServerOrder[],
  askedAt: string,
  result: AppliedSnapshots,
): Pausable<void> {
  for (const order of orders) {
    applyOrder(db, order, askedAt, result);
    yield;
  }
}

function applyOrder(db: LocalDb, order: ServerOrder, askedAt: string, { applied, skipped }: AppliedSnapshots): void {
  const snapshot = toSnapshot(order, askedAt);
  const isApplied = applyOrderSnapshot(db, snapshot);
  (isApplied ? applied : skipped).push(order.id);
  if (!isApplied) holdWhileBusy(db, snapshot);
}

const before = (instant: string, ms: number) => new Date(Date.parse(instant) - ms).toISOString();
