import { expect, it, vi } from 'vitest';
import { OrderStatus } from '../../../api/schema-enums';
import { log } from '../../../platform/log';
import { newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { writeSessionChoice } from '../../../store/settings/session-choice';
import { queued } from '../../../sync/outbox/queue/outbox-fixture';
import { readCommand } from '../../../sync/outbox/queue/outbox-queries';
import { applyOrderSnapshot } from '../../../sync/snapshots/apply-order-snapshots';
import { lineOf, snapshotOf } from '../../../sync/snapshots/snapshot-fixtures';
import { markTakenByMother } from '../../../sync/snapshots/taken-by-mother';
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

it('tells another mother till of the dishes that the one before took, also on an order of days ago', () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const db = newTillDb();
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'cassa-1', menuId: 'menu', mode: 'handheld' });
  const inCloud = snapshotOf('order', { createdAt: '2020-03-01T19:00:00.000Z' });
  applyOrderSnapshot(db, inCloud);
  const dish = queued(db, 'order', { state: 'done', variables: { id: 'tart' } });
  markTakenByMother(db, dish);
  const told = createToldOrders(db, inCloud.locationId);
  expect(told.tellWhatIsMissing({ type: 'orders', snapshots: [inCloud], complete: true })).toBe(true);
  expect(readCommand(db, dish)).toMatchObject({ state: 'pending' });
});
