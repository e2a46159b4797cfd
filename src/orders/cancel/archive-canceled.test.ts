import { expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { log } from '../../platform/log';
import { readOrder } from '../../store/orders/work-order';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { sendAll } from '../../sync/send/send-passes';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { OrdersPage } from '../list/orders-page';
import { archivedAmong } from './archive-canceled';

const ENGINE = { kick() {}, noteServerReached() {} };

it('clears away what the cloud has archived, and keeps what it hasn’t heard of yet', async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  const { db, cloud, sender, open } = openTillWithCloud();
  const orders = [open(), open(), open()];
  await sendAll(sender, db);
  for (const id of orders.slice(0, 2)) doCancelOrder(db, id);
  await sendAll(sender, db);
  doCancelOrder(db, orders[2]!);

  const page = new OrdersPage(db, ENGINE, executorAs(cloud, 'marta'), 'porto');
  page.showTab('canceled');
  expect(page.state.get().rows).toHaveLength(3);
  await page.archive();
  expect(page.state.get()).toMatchObject({
    counts: { canceled: 1 },
    rows: [{ id: orders[2] }],
    report: `2 ordini archiviati. 1 resta qui: l’annullo non è ancora arrivato al server, riprova tra poco.`,
  });
  expect(readOrder(db, orders[0]!)).toBeNull();
});

it('looks no further than the day before the oldest order that it seeks', async () => {
  const asked: unknown[] = [];
  const pageOf = (day: string) => ({
    hasMore: true,
    endCursor: day,
    nodes: [{ id: day, createdAt: `2026-03-${day}T12:00:00.000Z` }],
  });
  const cloud = {
    execute: async (_document: unknown, { after }: { after: string | null }) => {
      asked.push(after);
      return { ordersByLocation: pageOf(String(Number(after ?? '20') - 1)) };
    },
  };
  const oldest = Date.parse('2026-03-17T12:00:00.000Z');
  expect(await archivedAmong(cloud as never, 'porto', new Set(['17', 'never']), oldest)).toEqual(['17']);
  expect(asked).toEqual([null, '19', '18', '17', '16']);
});
