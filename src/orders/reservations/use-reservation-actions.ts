import { useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { isNetworkFailure } from '../../sync/refusals/work-error-text';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { arriveReservation, assignTable, setReservationStatus } from './arrive-reservation';
import type { ReservationRow } from './reservation-row';

interface ReservationActionsRequest {
  db: LocalDb;
  locationId: string;
  timeZone: string;
  /** Called after every action, whatever came of it. */
  onChanged: () => void;
  /** Gets the order of the guests who are here. */
  onArrived: (orderId: string) => void;
}

const ARRIVAL_FAILED = "Non sono riuscito a segnare l'arrivo";
const TABLE_FAILED = 'Non sono riuscito ad assegnare il tavolo';
const UPDATE_FAILED = 'Non sono riuscito ad aggiornare la prenotazione';

/** What can be done with a reservation, one thing at a time. Each answers whether it was done. */
export function useReservationActions({ db, locationId, timeZone, onChanged, onArrived }: ReservationActionsRequest) {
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
      onChanged();
    });
    return isDone;
  }

  return {
    busy,
    failure,
    forgetFailure: () => setFailure(null),
    arrive: (reservation: ReservationRow, tableId: string) =>
      run(ARRIVAL_FAILED, async () => {
        const seating = await arriveReservation({
          cloud: graphqlExecutor,
          db,
          locationId,
          timeZone,
          reservation,
          tableId,
        });
        if (seating.orderId === null) return seating.failure;
        onArrived(seating.orderId);
        return null;
      }),
    assign: ({ id }: ReservationRow, tableId: string) =>
      run(TABLE_FAILED, async () => {
        await assignTable(graphqlExecutor, locationId, id, tableId);
        return null;
      }),
    giveUp: ({ id }: ReservationRow, status: 'no_show' | 'cancelled') =>
      run(UPDATE_FAILED, async () => {
        await setReservationStatus(graphqlExecutor, locationId, id, status);
        return null;
      }),
  };
}

export type ReservationActions = ReturnType<typeof useReservationActions>;

const failureText = (failed: string, error: unknown): string =>
  isNetworkFailure(error)
    ? 'Manca la connessione: la prenotazione non è cambiata.'
    : `${failed}: riprova. Se il problema resta, ricarica l'elenco.`;
