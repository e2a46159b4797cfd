import { counted } from '../../domain/counted';
import type { ReservationRow } from './reservation-row';
import { byStart } from './reservation-times';

export interface ReservationGroup {
  serviceId: string;
  heading: string;
  reservations: readonly ReservationRow[];
}

/** Each service with its guests, in the order in which they come. */
export function groupByService(rows: readonly ReservationRow[]): ReservationGroup[] {
  const services = new Map<string, ReservationRow[]>();
  for (const row of rows.toSorted(byStart)) {
    const others = services.get(row.serviceId);
    if (others) others.push(row);
    else services.set(row.serviceId, [row]);
  }
  return Array.from(services, ([serviceId, reservations]) => {
    const covers = reservations.reduce((sum, { partySize }) => sum + partySize, 0);
    const heading = `${reservations[0]!.serviceName.toUpperCase()} · ${counted(covers, 'COPERTO', 'COPERTI')}`;
    return { serviceId, heading, reservations };
  });
}
