import type { ReservationStatus, ReservationTargetKind } from '../schema-enums';
import { graphql } from '../graphql-executor';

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

export const PosReservationsDocument = graphql<
  { reservations: ServerReservation[] },
  { locationId: string; from: string; to: string }
>(`
  query PosReservations($locationId: ID!, $from: DateTime!, $to: DateTime!) {
    reservations(locationId: $locationId, from: $from, to: $to, statuses: [requested, confirmed, seated]) {
      id
      serviceId
      serviceName
      customerId
      guestName
      partySize
      startsAt
      status
      tableId
      combinationId
    }
  }
`);

export const ReservationUpdatedDocument = graphql<{ reservationUpdated: { id: string } }, { locationId: string }>(`
  subscription ReservationUpdated($locationId: ID!) {
    reservationUpdated(locationId: $locationId) {
      id
    }
  }
`);

export interface ReservationTarget {
  kind: ReservationTargetKind;
  id: string;
}

export const PosReservationProposalDocument = graphql<
  { reservationProposal: ReservationTarget | null },
  { id: string; locationId: string }
>(`
  query PosReservationProposal($id: ID!, $locationId: ID!) {
    reservationProposal(id: $id, locationId: $locationId) {
      kind
      id
    }
  }
`);

export const PosSetReservationStatusDocument = graphql<
  { setReservationStatus: { id: string; status: ReservationStatus } },
  { input: { id: string; locationId: string; status: ReservationStatus } }
>(`
  mutation PosSetReservationStatus($input: SetReservationStatusInput!) {
    setReservationStatus(input: $input) {
      id
      status
    }
  }
`);

export const PosAssignReservationDocument = graphql<
  { assignReservation: { id: string; tableId: string | null } },
  { input: { id: string; locationId: string; target: ReservationTarget } }
>(`
  mutation PosAssignReservation($input: AssignReservationInput!) {
    assignReservation(input: $input) {
      id
      tableId
    }
  }
`);
