import type { ReservationStatus } from '../../../src/api/schema-enums';
import { Records } from '../records';

export interface ReservationRecord {
  readonly id: string;
  readonly locationId: string;
  readonly serviceId: string;
  readonly serviceName: string;
  readonly customerId: string | null;
  readonly guestName: string;
  readonly partySize: number;
  readonly startsAt: string;
  readonly status: ReservationStatus;
  readonly tableId: string | null;
  readonly combinationId: string | null;
}

export const reservationRecords = () => ({ reservations: new Records<ReservationRecord>() });
