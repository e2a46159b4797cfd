import { useMemo } from 'react';
import { onKnownTables } from '../reservations/reservation-row';
import { expectedSince, reservationDayWindow, upcomingTableBookings } from '../reservations/reservation-times';
import { useTodaysReservations } from '../reservations/use-todays-reservations';
import type { FloorData } from './floor-data';

/** Today's guests as the room stands now, and the time of the next ones by their table. */
export function useFloorReservations(floor: FloorData, online: boolean) {
  const { canReadReservations: enabled, tableNames, readAt } = floor;
  const reservations = useTodaysReservations(enabled, online);
  const { from: dayStart } = reservationDayWindow(readAt);
  const rows = useMemo(
    () => onKnownTables(expectedSince(reservations.rows, dayStart), tableNames),
    [reservations.rows, dayStart, tableNames],
  );
  const bookings = useMemo(() => upcomingTableBookings(rows, readAt), [rows, readAt]);
  return { reservations: { ...reservations, rows }, bookings };
}
