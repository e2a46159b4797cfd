import { executeGraphql } from '../../../api/execute-graphql';
import { PosWorksCountDocument } from '../../../api/operations/works/works';
import type { WorkListKind } from '../../../domain/works/lists/create-action';
import { EMPTY_WORK_FILTER } from '../../../domain/works/lists/work-list-filter';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useTill } from '../../../ui/navigation/till';
import { buildWorkFilter } from '../../data/online/work-filter';
import { STATUS_CHOICES } from './choices';
import { useReadAgain } from './use-read-again';
import { statusesOf, type StatusChoice } from './view-filter';

export type StatusCounts = Record<StatusChoice, number>;

async function readStatusCounts(locationId: string, timeZone: string, kind: WorkListKind): Promise<StatusCounts> {
  const counted = STATUS_CHOICES.map(async (choice) => {
    const wanted = { ...EMPTY_WORK_FILTER, statuses: statusesOf(choice), overdue: choice === 'overdue' };
    const filter = buildWorkFilter(wanted, timeZone, false, kind);
    const { worksCount } = await executeGraphql(PosWorksCountDocument, { locationId, filter });
    return [choice, worksCount ?? 0] as const;
  });
  return Object.fromEntries(await Promise.all(counted)) as StatusCounts;
}

/** How many works each status has; null until they are read. Another token reads them again. */
export function useStatusCounts(timeZone: string, reloadToken: number, kind: WorkListKind): StatusCounts | null {
  const { locationId } = useTill();
  const { state, refetch } = useRemoteQuery(JSON.stringify([locationId, timeZone, kind]), () =>
    readStatusCounts(locationId, timeZone, kind),
  );
  useReadAgain(reloadToken, refetch);
  return state.status === 'ready' ? state.data : null;
}
