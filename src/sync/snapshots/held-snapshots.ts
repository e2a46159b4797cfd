import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { tillInstant } from '../../store/till-time';
import type { OrderSnapshot } from './order-snapshot';
import { noteOrdersTouched } from '../outbox/orders-touched';
import { hasUnsettledCommands } from '../outbox/queue/outbox-queries';
import { applyOrderSnapshots, type AppliedSnapshots } from './apply-order-snapshots';
import { withPaymentsTakenHere } from './payments-taken-here';

interface HeldSnapshot {
  snapshot: OrderSnapshot;
  /** The cloud told of the order by itself, not in answer to a command. */
  isPushed: boolean;
}

/** The latest word on each order that still has gestures to send. Not stored: after a restart the next pull reads it again. */
const heldByTill = new WeakMap<LocalDb, Map<string, HeldSnapshot>>();

export const holdAnswerSnapshot = (db: LocalDb, snapshot: OrderSnapshot): void =>
  hold(db, { snapshot, isPushed: false });

export const holdPushedSnapshot = (db: LocalDb, snapshot: OrderSnapshot): void =>
  hold(db, { snapshot, isPushed: true });

/** For an order that the cloud told of while there were gestures on it to send: nobody may tell of it again. */
export function holdWhileBusy(db: LocalDb, snapshot: OrderSnapshot): void {
  if (hasUnsettledCommands(db, snapshot.id)) holdPushedSnapshot(db, snapshot);
}

function hold(db: LocalDb, entry: HeldSnapshot): void {
  const held = heldByTill.get(db) ?? new Map<string, HeldSnapshot>();
  heldByTill.set(db, held);
  const { id, updatedAt } = entry.snapshot;
  const known = held.get(id);
  if (!known || known.snapshot.updatedAt <= updatedAt) held.set(id, entry);
}

export const heldSnapshot = (db: LocalDb, orderId: string): OrderSnapshot | null =>
  heldByTill.get(db)?.get(orderId)?.snapshot ?? null;

export const hasHeldSnapshot = (db: LocalDb, orderId: string): boolean => heldSnapshot(db, orderId) !== null;

export const dropHeldSnapshot = (db: LocalDb, orderId: string): void => void heldByTill.get(db)?.delete(orderId);

export const clearHeldSnapshots = (db: LocalDb): void => void heldByTill.delete(db);

/** Null when nothing is held for the order. */
export function applyHeldSnapshot(db: LocalDb, orderId: string, now = () => tillInstant(db)): AppliedSnapshots | null {
  const entry = heldByTill.get(db)?.get(orderId);
  if (!entry) return null;
  const snapshot = entry.isPushed ? withPaymentsTakenHere(db, { ...entry.snapshot, askedAt: now() }) : entry.snapshot;
  const result = applyOrderSnapshots(db, [snapshot], { held: true });
  if (result.applied.length > 0 || !hasUnsettledCommands(db, orderId)) dropHeldSnapshot(db, orderId);
  noteOrdersTouched(result.applied);
  return result;
}

/**
 * Writes what the cloud last said of the order, once it has heard of everything done here. Runs in the transaction that
 * settles the last of it: nobody may tell of the order again.
 */
export function applyHeldIfSettled(db: LocalDb, orderId: string | null): void {
  if (orderId === null) return;
  try {
    if (!hasUnsettledCommands(db, orderId)) applyHeldSnapshot(db, orderId);
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn("sync: fotografia dell'ordine non scritta", { orderId, error });
  }
}
