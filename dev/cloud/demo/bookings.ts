import { businessDayBoundsUtc, businessDayOf } from '../../../src/domain/time/business-day';
import type { ReservationRecord } from '../reservations/records';

const ZONE = 'Europe/Rome';
const HALF_HOUR = 30 * 60 * 1000;

/** Guests who are expected in the next hours; late at night in the last ones, for no list names those of tomorrow. */
export function bookingsOf(locationId: string, now: number): ReservationRecord[] {
  const { endUtc } = businessDayBoundsUtc(businessDayOf(now, ZONE), ZONE);
  const next = Math.min(Math.ceil(now / HALF_HOUR) * HALF_HOUR, endUtc.getTime() - 5 * HALF_HOUR);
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
