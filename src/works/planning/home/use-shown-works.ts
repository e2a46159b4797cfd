import type { WorkListKind } from '../../../domain/works/lists/create-action';
import type { WorkListFilter } from '../../../domain/works/lists/work-list-filter';
import { useTill } from '../../../ui/navigation/till';
import { useWorks } from '../../data/online/use-works';
import { useReadAgain } from './use-read-again';

interface ShownWorks {
  timeZone: string;
  filter: WorkListFilter;
  kind: WorkListKind;
  /** Nothing is read behind another tab. */
  active: boolean;
  /** Another one reads again, and what is shown stays until the answer. */
  reloadToken: number;
}

export function useShownWorks({ active, reloadToken, ...question }: ShownWorks) {
  const works = useWorks({ ...question, locationId: useTill().locationId, canReadContract: false, enabled: active });
  useReadAgain(reloadToken, works.refetch, active);
  return works;
}
