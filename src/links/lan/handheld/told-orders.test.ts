import { expect, it } from 'vitest';
import { newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { applyOrderSnapshot } from '../../../sync/snapshots/apply-order-snapshots';
import { lineOf, snapshotOf } from '../../../sync/snapshots/snapshot-fixtures';
import { createToldOrders } from './told-orders';

it.each([
  ['a dish', { items: [lineOf('soup'), lineOf('tart')] }, { isNewHere: true }],
  ['a dish', { items: [lineOf('soup'), lineOf('tart')] }, { isNewHere: false }],
  ['another table', { tableId: 'table-5' }, { isNewHere: false }],
])(
  'shows %s again that the mother till alone knows of, after the cloud has told less',
  (_what, news, { isNewHere }) => {
    const db = newTillDb();
    const inCloud = snapshotOf('order', { items: [lineOf('soup')] });
    if (!isNewHere) applyOrderSnapshot(db, inCloud);
    const shown = () => [readOrder(db, 'order')!.tableId, readItems(db, 'order').length];
    const told = createToldOrders(db, inCloud.locationId);
    told.take({ type: 'orders', snapshots: [{ ...inCloud, ...news }], complete: true });
    const asSheSays = shown();
    applyOrderSnapshot(db, inCloud);
    expect(shown()).toEqual(['table-4', 1]);
    told.takeAgain();
    expect(shown()).toEqual(asSheSays);
    expect(asSheSays).not.toEqual(['table-4', 1]);
  },
);
