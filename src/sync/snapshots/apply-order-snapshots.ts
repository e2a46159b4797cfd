import { orderItemVatRateToBasisPoints } from '../../domain/money/vat-basis-points';
import { isLive, isTopLevel } from '../../domain/order-lines/order-item';
import { log } from '../../platform/log';
import { readCover } from '../../store/catalogue/readers/menus';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { markPaidCentsAskedAt, readOrder, upsertOrder, type WorkOrder } from '../../store/orders/work-order';
import { readItems, removeItemsAbsentFrom, upsertItem, type WorkOrderItem } from '../../store/orders/work-order-item';
import { readOrderPayments } from '../../store/payments/local-payment';
import { tillInstant } from '../../store/till-time';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';
import { hasConfirmedSince, hasUnsettledCommands, isOpeningTable } from '../outbox/queue/outbox-queries';
import { hasMoreThanNames, withGuestsNamedHere } from './guests-named-here';
import { withLeftOutNames } from './left-out-names';
import { isReadable } from './readable-order';
import { saveServerSnapshot, serverSnapshotIsStale } from './server-snapshots';
import { withPaymentsTakenHere } from './payments-taken-here';
import { withDishesTakenByMother } from './taken-by-mother';

/** A handheld has its orders from its mother till, everybody else from the cloud. */
export type SnapshotSource = 'server' | 'mother';

export interface SnapshotOptions {
  source?: SnapshotSource;
  /** It waited for the gestures on the order to be settled, so their confirmation doesn't make it doubtful. */
  held?: boolean;
}

export interface AppliedSnapshots {
  /** The orders that are now as their snapshots say. */
  applied: string[];
  skipped: string[];
}

export function applyOrderSnapshots(
  db: LocalDb,
  snapshots: readonly OrderSnapshot[],
  options?: SnapshotOptions,
): AppliedSnapshots {
  const result: AppliedSnapshots = { applied: [], skipped: [] };
  for (const snapshot of snapshots) {
    const outcome = applyOrderSnapshot(db, snapshot, options) ? result.applied : result.skipped;
    outcome.push(snapshot.id);
  }
  return result;
}

/** Answers whether the order is now as the snapshot says. What a person has done and the cloud can't know yet stands. */
export function applyOrderSnapshot(
  db: LocalDb,
  snapshot: OrderSnapshot,
  { source = 'server', held = false }: SnapshotOptions = {},
): boolean {
  if (!isReadable(snapshot)) {
    log.warn('sync: ordine illeggibile per questa versione, resta com’era', snapshot.id);
    return false;
  }
  const local = unlessBroken(() => readOrder(db, snapshot.id));
  if (local === null && source === 'server' && isSameParty(db, snapshot)) return false;
  const isNews = source === 'server' && serverSnapshotIsStale(db, snapshot.id, snapshot.updatedAt);
  const isOvertaken =
    IS_BUSY[source](db, snapshot.id) ||
    (source === 'server' && (isOlder(snapshot, local) || (!held && mayMissGestures(db, snapshot))));
  if (isOvertaken) {
    if (isNews) saveServerSnapshot(db, snapshot);
    return false;
  }
  db.transaction(() => {
    writeOrder(db, WITH_WHAT_IS_KNOWN_HERE[source](db, snapshot), local, source);
    if (isNews) saveServerSnapshot(db, snapshot);
  });
  return true;
}

const WITH_WHAT_IS_KNOWN_HERE: Record<SnapshotSource, (db: LocalDb, snapshot: OrderSnapshot) => OrderSnapshot> = {
  server: (db, snapshot) => withLeftOutNames(db, unlessBroken(() => withDishesTakenByMother(db, snapshot)) ?? snapshot),
  // Her clock says nothing of what came first here.
  mother: (db, snapshot) =>
    withGuestsNamedHere(db, withPaymentsTakenHere(db, { ...snapshot, askedAt: tillInstant(db) })),
};

const IS_BUSY = { server: hasUnsettledCommands, mother: hasMoreThanNames };

/**
 * Somebody else was at the table first, and the cloud will answer this till's own opening with their order. Taken in before
 * that, it would keep the till's order from getting its name, and what was ordered here from ever leaving.
 */
const isSameParty = (db: LocalDb, { status, tableId }: OrderSnapshot) =>
  status === 'open' && tableId !== null && isOpeningTable(db, tableId);

const isOlder = (snapshot: OrderSnapshot, local: WorkOrder | null) =>
  local?.serverUpdatedAt != null && local.serverUpdatedAt > snapshot.updatedAt;

/** However much later the cloud took them: a clock that is set forward in between makes hours of seconds. */
const mayMissGestures = (db: LocalDb, { id, askedAt }: OrderSnapshot) => hasConfirmedSince(db, id, askedAt);

/** Rows that can't be read any more are written anew. */
function unlessBroken<Rows>(read: () => Rows): Rows | null {
  try {
    return read();
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('sync: ordine illeggibile in cassa, si riscrive dal server', error);
    return null;
  }
}

/** Writes what differs and no more: every write makes the screens read their orders anew. */
function writeOrder(db: LocalDb, snapshot: OrderSnapshot, local: WorkOrder | null, source: SnapshotSource): void {
  const { id, askedAt } = snapshot;
  const order = toWorkOrder(db, snapshot, local, source);
  const lines = snapshot.items.map((item) => toWorkOrderItem(id, item));
  const heldLines = unlessBroken(() => readItems(db, id));
  if (heldLines === null) removeItemsAbsentFrom(db, id, []);
  const localLines = new Map((heldLines ?? []).map((line) => [line.id, line]));
  const changedLines = lines.filter((line) => !isSame(line, localLines.get(line.id)));
  const keptIds = lines.map((line) => line.id).filter((lineId) => localLines.has(lineId));
  const hasLostLines = keptIds.length < localLines.size;

  const isChanged =
    changedLines.length > 0 ||
    hasLostLines ||
    !isSame(order, local && { ...local, localUpdatedAt: order.localUpdatedAt });
  if (isChanged) upsertOrder(db, order);
  if (hasLostLines) removeItemsAbsentFrom(db, id, keptIds);
  for (const line of changedLines) upsertItem(db, line);
  if (isChanged || readOrderPayments(db, id).length > 0) markPaidCentsAskedAt(db, id, askedAt);
}

function toWorkOrder(db: LocalDb, snapshot: OrderSnapshot, local: WorkOrder | null, source: SnapshotSource): WorkOrder {
  const { items: _items, askedAt: _askedAt, updatedAt, ...facts } = snapshot;
  return {
    ...facts,
    people: coversOf(db, snapshot) ?? local?.people ?? 0,
    serverUpdatedAt: source === 'server' ? updatedAt : (local?.serverUpdatedAt ?? null),
    localUpdatedAt: updatedAt,
    createdAt: local?.createdAt ?? snapshot.createdAt,
  };
}

/** Null where covers aren't sold and so no line counts the guests: then only this till knows how many they are. */
function coversOf(db: LocalDb, { items, locationId }: OrderSnapshot): number | null {
  const covers = items.filter((line) => line.type === 'cover' && isTopLevel(line));
  if (covers.length === 0 && readCover(db, locationId) === null) return null;
  return covers.filter(isLive).reduce((people, { quantity }) => people + quantity, 0);
}

function toWorkOrderItem(orderId: string, item: OrderSnapshotItem): WorkOrderItem {
  return {
    ...item,
    orderId,
    parentId: item.parentOrderItemId,
    vatRateBasisPoints: orderItemVatRateToBasisPoints(item.vatRatePercent),
    sortIndex: item.sortOrder,
  };
}

/** What one side leaves out is null on the other: tills of different versions describe orders to each other. */
function isSame<Row extends object>(row: Row, local: Row | null | undefined): boolean {
  if (!local) return false;
  for (const field in local) {
    const one = row[field] ?? null;
    const other = local[field] ?? null;
    if (one !== other && !isSameList(one, other)) return false;
  }
  return true;
}

const isSameList = (one: unknown, other: unknown) =>
  Array.isArray(one) && Array.isArray(other) && one.length === other.length && one.every((id, n) => id === other[n]);
