import { openTillDb } from '../db/open-till';
import type { LocalDb } from '../local-db';
import { upsertOrder, type WorkOrder, type WrittenOrder } from './work-order';
import { upsertItem, type WorkOrderItem } from './work-order-item';

/** Small orders for tests: what a test doesn't name is as on any other table. */
export const newTillDb = (): LocalDb => openTillDb(':memory:');

export function addOrder(db: LocalDb, id: string, facts: Partial<WorkOrder> = {}): WrittenOrder {
  const order: WrittenOrder = {
    id,
    locationId: 'trattoria',
    tableId: 'table-4',
    channel: 'dine_in',
    people: 2,
    status: 'open',
    displayNumber: null,
    note: null,
    paidCents: null,
    serverUpdatedAt: null,
    localUpdatedAt: '2026-03-01T19:00:00.000Z',
    createdAt: '2026-03-01T19:00:00.000Z',
    ...facts,
  };
  upsertOrder(db, order);
  return order;
}

export function addItem(db: LocalDb, orderId: string, id: string, facts: Partial<WorkOrderItem> = {}): WorkOrderItem {
  const item: WorkOrderItem = {
    id,
    orderId,
    parentId: null,
    type: 'standard',
    status: 'new',
    productId: null,
    name: 'Margherita',
    unitPriceCents: 850,
    quantity: 1,
    vatRateBasisPoints: 1000,
    sortIndex: 0,
    note: null,
    coursePrintedAt: null,
    primaryDepartmentIds: [],
    secondaryDepartmentIds: [],
    ...facts,
  };
  upsertItem(db, item);
  return item;
}
