import type { ReservationStatus, ReservationTargetKind } from '../../../src/api/schema-enums';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { openOrderAt } from '../floor/open-order';
import { isLive, liveTableAt } from '../floor/table';
import { refusal } from '../refusal';
import type { ReservationRecord } from './records';

interface OfReservation {
  id: string;
  locationId: string;
}

/** How long a party keeps its table. */
const SITTING_MS = 2 * 60 * 60 * 1000;
const SEATS_AT_A_TABLE = 6;

function reservationAt({ state }: CloudContext, { id, locationId }: OfReservation): ReservationRecord {
  const reservation = state.reservations.get(id);
  if (reservation?.locationId !== locationId) throw refusal('NOT_FOUND', 'reservation_not_found');
  return reservation;
}

function change(context: CloudContext, of: OfReservation, changes: Partial<ReservationRecord>): ReservationRecord {
  const changed = context.state.reservations.put({ ...reservationAt(context, of), ...changes });
  context.publish('reservationUpdated', of.locationId, changed);
  return changed;
}

/** The first table that nobody sits at and nobody else has booked for the time; for a large party, two of them. */
function proposal(context: CloudContext, of: OfReservation) {
  const { id, startsAt, partySize, locationId } = reservationAt(context, of);
  const { state } = context;
  const overlaps = (other: ReservationRecord) =>
    other.id !== id && Math.abs(Date.parse(other.startsAt) - Date.parse(startsAt)) < SITTING_MS;
  const booked = new Set(
    state.reservations
      .where('locationId', locationId)
      .filter(overlaps)
      .flatMap(({ tableId, combinationId }) => [tableId, ...(combinationId?.split('+') ?? [])]),
  );
  const [first, second] = state.tables
    .where('locationId', locationId)
    .filter((table) => isLive(table) && table.floorId && !booked.has(table.id) && !openOrderAt(state, table.id));
  if (partySize <= SEATS_AT_A_TABLE) return first ? { kind: 'table', id: first.id } : null;
  return second ? { kind: 'combination', id: `${first!.id}+${second.id}` } : null;
}

interface RequestReservation {
  locationId: string;
  guestName: string;
  partySize: number;
  startsAt: string;
  customerId?: string | null;
}

/** Somebody calls, or books on the restaurant's page. */
function requestReservation(input: RequestReservation, context: CloudContext): ReservationRecord {
  const reservation = context.state.reservations.put({
    customerId: null,
    ...input,
    id: context.clock.newId(),
    serviceId: 'servizio',
    serviceName: 'Ristorante',
    status: 'requested',
    tableId: null,
    combinationId: null,
  });
  context.publish('reservationUpdated', input.locationId, reservation);
  return reservation;
}

interface ReservationsBetween {
  locationId: string;
  from: string;
  to: string;
  statuses?: ReservationStatus[] | null;
}

export const reservationsModule: CloudModule = {
  Query: {
    reservations: {
      needs: 'reservation.read',
      resolve: ({ locationId, from, to, statuses }: ReservationsBetween, { state }) =>
        state.reservations
          .where('locationId', locationId)
          .filter(({ startsAt, status }) => startsAt >= from && startsAt < to && (statuses?.includes(status) ?? true))
          .toSorted((a, b) => a.startsAt.localeCompare(b.startsAt)),
    },
    reservationProposal: {
      needs: 'reservation.read',
      resolve: (of: OfReservation, context) => proposal(context, of),
    },
  },
  Mutation: {
    requestReservation: {
      needs: 'reservation.write',
      resolve: ({ input }: { input: RequestReservation }, context) => requestReservation(input, context),
    },
    setReservationStatus: {
      needs: 'reservation.write',
      resolve: ({ input }: { input: OfReservation & { status: ReservationStatus } }, context) =>
        change(context, input, { status: input.status }),
    },
    assignReservation: {
      needs: 'reservation.write',
      resolve: (
        { input }: { input: OfReservation & { target: { kind: ReservationTargetKind; id: string } } },
        context,
      ) => {
        const { kind, id } = input.target;
        if (kind === 'combination') return change(context, input, { tableId: null, combinationId: id });
        return change(context, input, { tableId: liveTableAt(context, input.locationId, id).id, combinationId: null });
      },
    },
  },
  Subscription: { reservationUpdated: 'reservation.read' },
};
