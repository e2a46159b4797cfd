import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosAssignReservationDocument,
  PosSetReservationStatusDocument,
} from '../../api/operations/orders/reservations';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { doSetOrderCustomer } from '../../sync/gestures/fulfilment/order-customer';
import { isNetworkFailure } from '../../sync/refusals/work-error-text';
import { isInRoom, seatGuests, TABLE_GONE_TEXT, type Seating } from '../floor/seat-guests';
import { readReservations } from './reservation-list';
import type { ReservationRow } from './reservation-row';

interface Arrival {
  cloud: GraphqlExecutor;
  db: LocalDb;
  locationId: string;
  reservation: ReservationRow;
  tableId: string;
}

export const assignTable = (cloud: GraphqlExecutor, locationId: string, reservationId: string, tableId: string) =>
  cloud.execute(PosAssignReservationDocument, {
    input: { id: reservationId, locationId, target: { kind: 'table', id: tableId } },
  });

export const setReservationStatus = (
  cloud: GraphqlExecutor,
  locationId: string,
  id: string,
  status: 'seated' | 'no_show' | 'cancelled',
) => cloud.execute(PosSetReservationStatusDocument, { input: { id, locationId, status } });

/** The guests are here: tells the cloud, and opens the order of their table in the name of who booked. */
export async function arriveReservation(arrival: Arrival): Promise<Seating> {
  const { cloud, db, locationId, reservation, tableId } = arrival;
  // Once they count as seated, nobody can look for another table for them.
  if (!isInRoom(db, locationId, tableId)) return { orderId: null, failure: TABLE_GONE_TEXT };
  if (reservation.tableId !== tableId) await assignTable(cloud, locationId, reservation.id, tableId);
  try {
    await setReservationStatus(cloud, locationId, reservation.id, 'seated');
  } catch (error) {
    // Only the answer may have been lost, and nobody could open their order from the list any more.
    if (!isNetworkFailure(error) || !(await isSeated(arrival))) throw error;
  }
  const { customerId, partySize: people } = reservation;
  // The cloud has them seated by now, and nobody could open their order from the list any more.
  return onceDiskIsWell(() =>
    seatGuests(db, { locationId, tableId, people }, (orderId) => {
      if (customerId !== null) doSetOrderCustomer(db, { orderId, locationId, customerId });
    }),
  );
}

async function isSeated({ cloud, locationId, reservation }: Arrival): Promise<boolean> {
  const rows = await readReservations(cloud, locationId, reservation.startsAt).catch(() => []);
  return rows.some(({ id, status }) => id === reservation.id && status === 'seated');
}
