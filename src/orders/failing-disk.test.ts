import { beforeEach, expect, it, vi } from 'vitest';
import { createCloud } from '../../dev/cloud/cloud';
import { osteria } from '../../dev/cloud/demo/osteria';
import { executorAs } from '../../dev/cloud/executor-as';
import { log } from '../platform/log';
import { syncFloorTables } from '../store/catalogue/syncs/sync-floor-tables';
import { atEachStatement, type FailingDisk } from '../store/db/failing-disk-fixture';
import { onceDiskIsWell } from '../store/db/once-disk-is-well';
import { openTillDb } from '../store/db/open-till';
import { addItem, addOrder } from '../store/orders/order-fixtures';
import { readOpenOrders } from '../store/orders/work-order';
import { writeActivePermissions } from '../store/permissions/active-permissions';
import { FloorPage } from './floor/floor-page';
import { OrdersPage } from './list/orders-page';
import { arriveReservation } from './reservations/arrive-reservation';
import { readReservations } from './reservations/reservation-list';

const PORTO = 'porto';
const FOUR = 'porto-tavolo-4';
/** The database itself tries once more. */
const FOR_A_WHILE = 3;

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});

async function openRoom(disk: FailingDisk) {
  const cloud = createCloud(osteria());
  const executor = executorAs(cloud, 'marta');
  const db = openTillDb(':memory:', undefined, disk.open);
  await syncFloorTables(executor, db, PORTO);
  writeActivePermissions(db, PORTO, ['order.write'], '');
  const seated = () => onceDiskIsWell(() => readOpenOrders(db, PORTO).map(({ tableId }) => tableId));
  return { cloud, executor, db, seated };
}

it('seats guests once, with a second tap where the first one wasn’t taken', () =>
  atEachStatement(FOR_A_WHILE, async (disk) => {
    const { executor, db, seated } = await openRoom(disk);
    const visited: (string | null)[] = [];
    const page = new FloorPage(db, { kick() {} }, PORTO, (orderId) => visited.push(orderId), executor);
    return async () => {
      page.pressTable(FOUR);
      if (visited.length === 0) {
        expect(page.state.get().failure).toMatch(/riprova/);
        page.pressTable(FOUR);
      }
      expect([await seated(), visited.length]).toEqual([[FOUR], 1]);
    };
  }));

it('opens the order of guests whom the cloud has seated, as soon as the disk takes it', () =>
  atEachStatement(FOR_A_WHILE, async (disk) => {
    const { cloud, executor, db, seated } = await openRoom(disk);
    const { id, startsAt } = cloud.state.reservations.get('porto-prenotazione-0')!;
    const rows = await readReservations(executor, PORTO, new Date(startsAt));
    const reservation = rows.find((row) => row.id === id)!;
    const arrive = () => arriveReservation({ cloud: executor, db, locationId: PORTO, reservation, tableId: FOUR });
    return async () => {
      await arrive().catch(() => {
        // Nothing was told to the cloud yet.
        expect(cloud.state.reservations.get(id)!.status).toBe('confirmed');
        return arrive();
      });
      expect(await seated()).toEqual([FOUR]);
    };
  }));

it('shows on a list what has come in while the disk couldn’t be read', () =>
  atEachStatement(FOR_A_WHILE, async (disk) => {
    const { executor, db } = await openRoom(disk);
    const page = new OrdersPage(db, { kick() {}, noteServerReached() {} }, executor, PORTO);
    addOrder(db, 'online', { locationId: PORTO, tableId: null });
    addItem(db, 'online', 'pizza');
    return async () => {
      const leave = page.comeToFront();
      await vi.waitFor(() => expect(page.state.get().rows).toMatchObject([{ id: 'online', totalCents: 850 }]));
      leave();
    };
  }));

it.each([
  ['refreshed', (page: OrdersPage) => page.refresh()],
  ['cleared of what was canceled', (page: OrdersPage) => page.archive()],
])('leaves no button of a list waiting that was %s meanwhile', (_how, work) =>
  atEachStatement(FOR_A_WHILE, async (disk) => {
    const { executor, db } = await openRoom(disk);
    const page = new OrdersPage(db, { kick() {}, noteServerReached() {} }, executor, PORTO);
    return async () => {
      await work(page);
      expect(page.state.get()).toMatchObject({ isRefreshing: false, isArchiving: false });
    };
  }),
);
