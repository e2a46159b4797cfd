import type { ReservationStatus, ReservationTargetKind } from '../../schema-enums';
import { operation } from '../../operation';

export interface ServerReservation {
  id: string;
  serviceId: string;
  serviceName: string;
  customerId: string | null;
  guestName: string;
  partySize: number;
  startsAt: string;
  status: ReservationStatus;
  /** The table or the combination of tables that was assigned. */
  tableId: string | null;
  combinationId: string | null;
}

export const PosReservationsDocument = operation<
  { reservations: ServerReservation[] },
  { locationId: string; from: string; to: string }
>('query PosReservations($locationId: ID!, $from: DateTime!, $to: DateTime!)', {
  reservations: {
    $: 'locationId: $locationId, from: $from, to: $to, statuses: [requested, confirmed, seated]',
    id: true,
    serviceId: true,
    serviceName: true,
    customerId: true,
    guestName: true,
    partySize: true,
    startsAt: true,
    status: true,
    tableId: true,
    combinationId: true,
  },
});

export const ReservationUpdatedDocument = operation<{ reservationUpdated: { id: string } }, { locationId: string }>(
  'subscription ReservationUpdated($locationId: ID!)',
  { reservationUpdated: { $: 'locationId: $locationId', id: true } },
);

export interface ReservationTarget {
  kind: ReservationTargetKind;
  id: string;
}

export const PosReservationProposalDocument = operation<
  { reservationProposal: ReservationTarget | null },
  { id: string; locationId: string }
>('query PosReservationProposal($id: ID!, $locationId: ID!)', {
  reservationProposal: { $: 'id: $id, locationId: $locationId', kind: true, id: true },
});

export const PosSetReservationStatusDocument = operation<
  { setReservationStatus: { id: string; status: ReservationStatus } },
  { input: { id: string; locationId: string; status: ReservationStatus } }
>('mutation PosSetReservationStatus($input: SetReservationStatusInput!)', {
  setReservationStatus: { $: 'input: $input', id: true, status: true },
});

export const PosAssignReservationDocument = operation<
  { assignReservation: { id: string; tableId: string | null } },
  { input: { id: string; locationId: string; target: ReservationTarget } }
>('mutation PosAssignReservation($input: AssignReservationInput!)', {
  assignReservation: { $: 'input: $input', id: true, tableId: true },
});
