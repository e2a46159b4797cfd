import { type AnswerOf, listOf, number, orNull, text, textOrNull, value } from '../../fields-of';
import type { ReservationStatus, ReservationTargetKind } from '../../schema-enums';
import { operation } from '../../operation';

const RESERVATION = {
  id: text,
  serviceId: text,
  serviceName: text,
  customerId: textOrNull,
  guestName: text,
  partySize: number,
  startsAt: text,
  status: value<ReservationStatus>(),
  /** The table or the combination of tables that was assigned. */
  tableId: textOrNull,
  combinationId: textOrNull,
};
export interface ServerReservation extends AnswerOf<typeof RESERVATION> {}

export const PosReservationsDocument = operation<{ locationId: string; from: string; to: string }>(
  'query PosReservations($locationId: ID!, $from: DateTime!, $to: DateTime!)',
)({
  reservations: listOf({
    $: 'locationId: $locationId, from: $from, to: $to, statuses: [requested, confirmed, seated]',
    ...RESERVATION,
  }),
});

export const ReservationUpdatedDocument = operation<{ locationId: string }>(
  'subscription ReservationUpdated($locationId: ID!)',
)({ reservationUpdated: { $: 'locationId: $locationId', id: text } });

const RESERVATION_TARGET = { kind: value<ReservationTargetKind>(), id: text };
export interface ReservationTarget extends AnswerOf<typeof RESERVATION_TARGET> {}

export const PosReservationProposalDocument = operation<{ id: string; locationId: string }>(
  'query PosReservationProposal($id: ID!, $locationId: ID!)',
)({ reservationProposal: orNull({ $: 'id: $id, locationId: $locationId', ...RESERVATION_TARGET }) });

export const PosSetReservationStatusDocument = operation<{
  input: { id: string; locationId: string; status: ReservationStatus };
}>('mutation PosSetReservationStatus($input: SetReservationStatusInput!)')({
  setReservationStatus: { $: 'input: $input', id: text, status: value<ReservationStatus>() },
});

export const PosAssignReservationDocument = operation<{
  input: { id: string; locationId: string; target: ReservationTarget };
}>('mutation PosAssignReservation($input: AssignReservationInput!)')({
  assignReservation: { $: 'input: $input', id: text, tableId: textOrNull },
});
