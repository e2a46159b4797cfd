/*
 * Keeps the watch for troubles running while the component that uses it is mounted. When the
 * database or the location changes, the old watch ends and empties the board before the next one
 * starts.
 */
import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { hubElection } from '../../links/iot/iot';
import { printService } from '../../print/stack/print-service';
import { useTill } from '../../ui/navigation/till';
import { watchTroubles } from './watch-troubles';

export function useTroubleWatch(): void {
  const { db, locationId } = useTill();
  useEffect(() => {
    const tellTills = hubElection.republish;
    return watchTroubles({ db, locationId, executor: graphqlExecutor, printing: printService, tellTills });
  }, [db, locationId]);
}
