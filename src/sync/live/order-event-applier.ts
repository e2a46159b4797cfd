import type { ServerTableChange } from '../../api/operations/orders/floor';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { tillInstant } from '../../store/till-time';
import { currentLinkState } from '../link-state';
import type { OrderSnapshot } from '../snapshots/order-snapshot';
import { noteOrdersTouched } from '../outbox/orders-touched';
import { applyOrderSnapshots } from '../snapshots/apply-order-snapshots';
import { holdWhileBusy } from '../snapshots/held-snapshots';
import { withPaymentsTakenHere } from '../snapshots/payments-taken-here';
import type { OrderEvent } from './order-events';
import { pushedTablesNeedFloorSync } from './pushed-tables';

export interface OrderEventApplierOptions {
  db: LocalDb;
  locationId: string;
  debounceMs: number;
  /** Downloads the floors with their tables. */
  syncTables(): Promise<unknown>;
  pullEverything(): void;
  /** Called after orders were written, which tell how much is paid and not for what. */
  lookForPayments(): void;
  now?: () => string;
}

export interface OrderEventApplier {
  push(event: OrderEvent): void;
  dispose(): void;
}

/** Writes what the cloud tells by itself, in short batches: a busy evening tells of one order many times over. */
export function createOrderEventApplier(options: OrderEventApplierOptions): OrderEventApplier {
  const { db, locationId, debounceMs, syncTables, pullEverything, lookForPayments } = options;
  const { now = () => tillInstant(db) } = options;
  let isDisposed = false;

  const orders = createBatches<OrderSnapshot>(debounceMs, (pushed) => {
    try {
      applyPushed(db, pushed, now());
      lookForPayments();
    } catch (error) {
      log.warn('sala: ordini spinti non scritti', error);
      // Nobody tells of them again.
      if (error instanceof DiskError) for (const order of pushed) orders.add(order);
    }
  });

  const tables = createBatches<ServerTableChange>(debounceMs, (pushed) => {
    if (pushedTablesNeedFloorSync(db, locationId, pushed)) void syncTables();
  });

  return {
    push(event) {
      if (isDisposed) return;
      if (event.kind === 'reconnected') pullEverything();
      else if (event.kind === 'order') orders.add(event.order);
      else tables.add(event.table);
    },
    dispose() {
      isDisposed = true;
      orders.drop();
      tables.drop();
    },
  };
}

function applyPushed(db: LocalDb, pushed: readonly OrderSnapshot[], askedAt: string): void {
  // A handheld has its orders from its mother till: the cloud may not know yet what was just taken at the table.
  if (currentLinkState() === 'mother') return;
  const snapshots = pushed.map((order) => withPaymentsTakenHere(db, { ...order, askedAt }));
  const { applied, skipped } = applyOrderSnapshots(db, snapshots);
  noteOrdersTouched(applied);
  for (const order of pushed) if (skipped.includes(order.id)) holdWhileBusy(db, order);
}

/** Gathers what comes within the time after the first, the last word on each. */
function createBatches<Item extends { id: string }>(withinMs: number, apply: (items: Item[]) => void) {
  const pending = new Map<string, Item>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function flush(): void {
    timer = undefined;
    const items = [...pending.values()];
    pending.clear();
    apply(items);
  }

  return {
    add(item: Item): void {
      pending.set(item.id, item);
      timer ??= setTimeout(flush, withinMs);
    },
    drop(): void {
      clearTimeout(timer);
      pending.clear();
    },
  };
}
