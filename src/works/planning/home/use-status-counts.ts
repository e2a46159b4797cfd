import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosWorksCountDocument } from '../../../api/operations/works/works';
import { messageOf } from '../../../domain/message-of';
import type { WorkListKind } from '../../../domain/works/lists/create-action';
import { EMPTY_WORK_FILTER } from '../../../domain/works/lists/work-list-filter';
import { log } from '../../../platform/log';
import { buildWorkFilter } from '../../data/online/work-filter';
import { STATUS_CHOICES } from './choices';
import { statusesOf } from './view-filter';
import type { StatusChoice } from './view-filter';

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
export function useStatusCounts(
  locationId: string,
  timeZone: string,
  reloadToken: number,
  kind: WorkListKind,
): StatusCounts | null {
  const [counts, setCounts] = useState<StatusCounts | null>(null);
  useEffect(() => {
    let isWanted = true;
    readStatusCounts(locationId, timeZone, kind).then(
      (answer) => isWanted && setCounts(answer),
      (error) => isWanted && log.warn('interventi: conteggi non letti', { message: messageOf(error) }),
    );
    return () => {
      isWanted = false;
    };
  }, [locationId, timeZone, reloadToken, kind]);
  return counts;
}
