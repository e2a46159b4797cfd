import { expect, it } from 'vitest';
import { OrderStatus } from '../../../api/schema-enums';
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
  ['a payment', { paidCents: 1125 }, { isNewHere: false }],
  ['a closed bill', { status: OrderStatus.Closed }, { isNewHere: false }],
])(
  'shows %s again that the mother till alone knows of, after the cloud has told less',
  (_what, news, { isNewHere }) => {
    const db = newTillDb();
    const inCloud = snapshotOf('order', { items: [lineOf('soup')] });
    if (!isNewHere) applyOrderSnapshot(db, inCloud);
    const shown = () => {
      const { tableId, status, paidCents } = readOrder(db, 'order')!;
      return { tableId, status, paidCents, dishes: readItems(db, 'order').length };
    };
    const asCloudSays = { tableId: 'table-4', status: OrderStatus.Open, paidCents: 0, dishes: 1 };
    const told = createToldOrders(db, inCloud.locationId);
    told.take({ type: 'orders', snapshots: [{ ...inCloud, ...news }], complete: true });
    const asSheSays = shown();
    applyOrderSnapshot(db, inCloud);
    expect(shown()).toEqual(asCloudSays);
    told.takeAgain();
    expect(shown()).toEqual(asSheSays);
    expect(asSheSays).not.toEqual(asCloudSays);
  },
);
