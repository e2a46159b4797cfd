import { useEffect, useRef } from 'react';
import type { WorkListKind } from '../../../domain/works/lists/create-action';
import type { WorkListFilter } from '../../../domain/works/lists/work-list-filter';
import { useWorks } from '../../data/online/use-works';

interface ShownWorks {
  locationId: string;
  timeZone: string;
  filter: WorkListFilter;
  kind: WorkListKind;
  /** Nothing is read behind another tab. */
  active: boolean;
  /** Another one reads again, and what is shown stays until the answer. */
  reloadToken: number;
}

export function useShownWorks({ active, reloadToken, ...question }: ShownWorks) {
  const works = useWorks({ ...question, canReadContract: false, enabled: active });
  const { refetch } = works;
  const lastToken = useRef(reloadToken);
  useEffect(() => {
    if (lastToken.current === reloadToken) return;
    lastToken.current = reloadToken;
    // Behind another tab there is no hurry: coming to the front reads anyway.
    if (active) void refetch();
  }, [reloadToken, active, refetch]);
  return works;
}
