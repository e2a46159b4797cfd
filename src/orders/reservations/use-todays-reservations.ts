import { useEffect, useMemo } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { useObserved } from '../../ui/kit/observed';
import { useTill } from '../../ui/navigation/till';
import { ReservationList, type ReservationListState } from './reservation-list';

export interface TodaysReservations extends Pick<ReservationListState, 'rows' | 'status'> {
  /** Whether the till reaches the cloud, as far as it knows. */
  online: boolean;
  refresh: () => void;
}

export function useTodaysReservations(enabled: boolean, online: boolean): TodaysReservations {
  const { locationId } = useTill();
  const list = useMemo(() => new ReservationList(graphqlExecutor, locationId), [locationId]);
  useEffect(() => (enabled && online ? list.follow() : undefined), [list, enabled, online]);
  const { rows, status } = useObserved(list.state);
  return { rows, status, online, refresh: list.refresh };
}
