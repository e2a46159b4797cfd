import { useEffect, useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosReservationProposalDocument, type ReservationTarget } from '../../api/operations/orders/reservations';
import { log } from '../../platform/log';
import { useTill } from '../../ui/navigation/till';
import type { ReservationRow } from './reservation-row';

/** Where the cloud would seat guests who have no table yet, by their reservation. */
export type Proposals = ReadonlyMap<string, ReservationTarget>;

export function useProposals(rows: readonly ReservationRow[], active: boolean): Proposals {
  const { locationId } = useTill();
  const [proposals, setProposals] = useState<Proposals>(new Map());
  useEffect(() => {
    if (!active) return;
    const abandoned = new AbortController();
    void readProposals(graphqlExecutor, rows, locationId, abandoned.signal).then(
      (read) => abandoned.signal.aborted || setProposals(read),
    );
    return () => abandoned.abort();
  }, [rows, locationId, active]);
  return proposals;
}

/** One question after another: a full evening has dozens of them, and the till has other things to ask. */
async function readProposals(
  cloud: GraphqlExecutor,
  rows: readonly ReservationRow[],
  locationId: string,
  abandoned: AbortSignal,
): Promise<Proposals> {
  const proposals = new Map<string, ReservationTarget>();
  for (const { id, tableId, combinationId, status } of rows) {
    if (abandoned.aborted) break;
    if (tableId !== null || combinationId !== null || status === 'seated') continue;
    try {
      const { reservationProposal } = await cloud.execute(PosReservationProposalDocument, { id, locationId });
      if (reservationProposal) proposals.set(id, reservationProposal);
    } catch (error) {
      log.warn('prenotazioni: proposta di tavolo non letta', error);
    }
  }
  return proposals;
}
