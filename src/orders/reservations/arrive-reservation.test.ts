import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { syncFloorTables } from '../../store/catalogue/syncs/sync-floor-tables';
import { readOpenOrders } from '../../store/orders/work-order';
import { openTillWithCloud, type TillWithCloud } from '../../sync/send/till-fixture';
import { arriveReservation } from './arrive-reservation';
import { readReservations } from './reservation-list';
import { onKnownTables, type ReservationRow } from './reservation-row';

const AT = { locationId: 'porto' };
const FOUR = 'porto-tavolo-4';
const FIVE = 'porto-tavolo-5';

let till: TillWithCloud;
let giulia: ReservationRow;
beforeEach(async () => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  till = openTillWithCloud();
  await syncFloorTables(till.sender, till.db, AT.locationId);
  const booked = till.cloud.state.reservations.get('porto-prenotazione-0')!;
  const rows = await readReservations(till.sender, AT.locationId, new Date(booked.startsAt));
  giulia = rows.find(({ id }) => id === booked.id)!;
});

const arrive = (tableId: string) =>
  arriveReservation({ ...AT, cloud: till.sender, db: till.db, reservation: giulia, tableId });
const opened = () =>
  readOpenOrders(till.db, AT.locationId).map(({ tableId, people, customerId }) => [tableId, people, customerId]);
const inCloud = () => till.cloud.state.reservations.get(giulia.id)!;

it('opens the order of guests who are here, in the name of who booked', async () => {
  await expect(arrive(FIVE)).resolves.toMatchObject({ isNew: true });
  expect(opened()).toEqual([[FIVE, 2, 'cliente-1']]);
  expect(inCloud()).toMatchObject({ status: 'seated', tableId: FIVE });
});

it('opens it also when only the answer of the cloud was lost, and not when the cloud never heard of them', async () => {
  till.faults.next({ kind: 'cut' }, 'PosSetReservationStatus');
  await expect(arrive(FOUR)).rejects.toThrow('Network request failed');
  expect([opened(), inCloud().status]).toEqual([[], 'confirmed']);
  till.faults.next({ kind: 'lost' }, 'PosSetReservationStatus');
  await arrive(FOUR);
  expect(opened()).toEqual([[FOUR, 2, 'cliente-1']]);
});

it('joins the order that a colleague has opened at the table meanwhile', async () => {
  const orderId = till.open(FOUR);
  await expect(arrive(FOUR)).resolves.toEqual({ orderId, isNew: false });
  expect(opened()).toHaveLength(1);
});

it('opens nothing on a table that has left the room, and has its guests look for another', async () => {
  till.db.run(`DELETE FROM catalog_entity WHERE id = '${FOUR}'`);
  await expect(arrive(FOUR)).resolves.toMatchObject({ orderId: null, failure: /^Il tavolo non è più disponibile/ });
  expect([opened(), inCloud().status]).toEqual([[], 'confirmed']);
  const seated: ReservationRow = { ...giulia, status: 'seated' };
  expect(onKnownTables([giulia, seated], new Set([FIVE])).map(({ tableId }) => tableId)).toEqual([null, FOUR]);
});
