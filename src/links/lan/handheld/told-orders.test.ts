import { expect, it } from 'vitest';
import { newTillDb } from '../../../store/orders/order-fixtures';
import { readItems } from '../../../store/orders/work-order-item';
import { applyOrderSnapshot } from '../../../sync/snapshots/apply-order-snapshots';
import { lineOf, snapshotOf } from '../../../sync/snapshots/snapshot-fixtures';
import { createToldOrders } from './told-orders';

it('shows again what the mother till alone knows, after the cloud has told of the order without it', () => {
  const db = newTillDb();
  const inCloud = snapshotOf('order', { items: [lineOf('soup')] });
  const told = createToldOrders(db, inCloud.locationId);
  told.take({ type: 'orders', snapshots: [{ ...inCloud, items: [lineOf('soup'), lineOf('tart')] }], complete: true });
  applyOrderSnapshot(db, inCloud);
  expect(readItems(db, 'order')).toHaveLength(1);
  told.takeAgain();
  expect(readItems(db, 'order')).toHaveLength(2);
});
