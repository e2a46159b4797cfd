import type { ServerReservation } from '../../api/operations/orders/reservations';
import { ReservationStatus } from '../../api/schema-enums';

type ExpectedStatus = 'requested' | 'confirmed' | 'seated';

/** Guests who are expected today, or who have come. */
export interface ReservationRow extends Omit<ServerReservation, 'startsAt' | 'status'> {
  startsAt: Date;
  status: ExpectedStatus;
}

const EXPECTED: readonly string[] = [
  ReservationStatus.Requested,
  ReservationStatus.Confirmed,
  ReservationStatus.Seated,
] satisfies ExpectedStatus[];

const isExpected = (status: ReservationStatus): status is ExpectedStatus => EXPECTED.includes(status);

export const toReservationRows = (reservations: readonly ServerReservation[]): ReservationRow[] =>
  reservations.flatMap(({ status, ...reservation }) =>
    isExpected(status)
      ? {
          ...reservation,
          status,
          customerId: reservation.customerId ?? null,
          tableId: reservation.tableId ?? null,
          combinationId: reservation.combinationId ?? null,
          startsAt: new Date(reservation.startsAt),
        }
      : [],
  );

/**
 * A table that was joined, split or carried off takes no guests: whoever had booked it needs another one. Those who sat
 * there have long been seated.
 */
export const onKnownTables = (
  rows: readonly ReservationRow[],
  tables: { has(tableId: string): boolean },
): ReservationRow[] =>
  rows.map((row) =>
    row.tableId === null || row.status === 'seated' || tables.has(row.tableId) ? row : { ...row, tableId: null },
  );
