import { useEffect, useMemo } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { useObserved } from '../../ui/kit/observed';
import { ReservationList, type ReservationListState } from './reservation-list';

interface TodaysReservationsRequest {
  locationId: string;
  enabled: boolean;
  /** Whether the till reaches the cloud, as far as it knows. */
  online: boolean;
}

export interface TodaysReservations extends Pick<ReservationListState, 'rows' | 'status'> {
  online: boolean;
  refresh: () => void;
}

export function useTodaysReservations(request: TodaysReservationsRequest): TodaysReservations {
  const { locationId, enabled, online } = request;
  const list = useMemo(() => new ReservationList(graphqlExecutor, locationId), [locationId]);
  useEffect(() => (enabled && online ? list.follow() : undefined), [list, enabled, online]);
  const { rows, status } = useObserved(list.state);
  return { rows, status, online, refresh: list.refresh };
}
