import type { ReservationRecord } from '../reservations/records';

const HALF_HOUR = 30 * 60 * 1000;

/** Guests who are expected in the next hours, whenever the day begins. */
export function bookingsOf(locationId: string, now: number): ReservationRecord[] {
  const next = Math.ceil(now / HALF_HOUR) * HALF_HOUR;
  const booking = (index: number, guestName: string, partySize: number, given: Partial<ReservationRecord> = {}) => ({
    id: `${locationId}-prenotazione-${index}`,
    locationId,
    serviceId: 'servizio',
    serviceName: 'Ristorante',
    customerId: null,
    guestName,
    partySize,
    startsAt: new Date(next + index * HALF_HOUR).toISOString(),
    status: 'confirmed' as const,
    tableId: null,
    combinationId: null,
    ...given,
  });
  return [
    booking(0, 'Giulia Parodi', 2, { customerId: 'cliente-1', tableId: `${locationId}-tavolo-4` }),
    booking(1, 'Marco Canepa', 4, { customerId: 'cliente-2' }),
    booking(2, 'Famiglia Dellepiane', 6, { status: 'requested' }),
    // More than sit at one table.
    booking(3, 'Compleanno di Sofia', 9),
    booking(4, 'Circolo Nautico', 12, { combinationId: `${locationId}-tavolo-11+${locationId}-tavolo-12` }),
  ];
}
