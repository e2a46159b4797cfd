import { useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { isNetworkFailure } from '../../sync/refusals/work-error-text';
import { useTill } from '../../ui/navigation/till';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { arriveReservation, assignTable, setReservationStatus } from './arrive-reservation';
import { ifAsAsked } from './if-as-asked';
import type { ReservationRow } from './reservation-row';
import type { TodaysReservations } from './use-todays-reservations';

const ARRIVAL_FAILED = "Non sono riuscito a segnare l'arrivo";
const TABLE_FAILED = 'Non sono riuscito ad assegnare il tavolo';
const UPDATE_FAILED = 'Non sono riuscito ad aggiornare la prenotazione';

/**
 * What can be done with a reservation, one thing at a time. Each answers whether it was done. `onArrived` gets the order of the
 * guests who are here.
 */
export function useReservationActions({ rows, refresh }: TodaysReservations, onArrived: (orderId: string) => void) {
  const { db, locationId } = useTill();
  const [busy, runOne] = useOneAtATime();
  const [failure, setFailure] = useState<string | null>(null);

  /** The work answers what the operator should know, or nothing. */
  async function run(failed: string, work: () => Promise<string | null>): Promise<boolean> {
    let isDone = false;
    await runOne(async () => {
      setFailure(null);
      try {
        const problem = await work();
        isDone = problem === null;
        setFailure(problem);
      } catch (error) {
        log.warn(`prenotazioni: ${failed}`, error);
        setFailure(failureText(failed, error));
      }
      refresh();
    });
    return isDone;
  }

  return {
    busy,
    failure,
    forgetFailure: () => setFailure(null),
    arrive: (reservation: ReservationRow, tableId: string) =>
      run(ARRIVAL_FAILED, async () => {
        const seating = await arriveReservation({ cloud: graphqlExecutor, db, locationId, reservation, tableId });
        if (seating.orderId === null) return seating.failure;
        onArrived(seating.orderId);
        return null;
      }),
    assign: (asked: ReservationRow, tableId: string) =>
      run(TABLE_FAILED, () =>
        ifAsAsked(rows, asked, () => assignTable(graphqlExecutor, locationId, asked.id, tableId)),
      ),
    giveUp: (asked: ReservationRow, status: 'no_show' | 'cancelled') =>
      run(UPDATE_FAILED, () =>
        ifAsAsked(rows, asked, () => setReservationStatus(graphqlExecutor, locationId, asked.id, status)),
      ),
  };
}

export type ReservationActions = ReturnType<typeof useReservationActions>;

const failureText = (failed: string, error: unknown): string =>
  isNetworkFailure(error)
    ? 'Manca la connessione: la prenotazione non è cambiata.'
    : `${failed}: riprova. Se il problema resta, ricarica l'elenco.`;
