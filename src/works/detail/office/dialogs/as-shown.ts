import type { RemoteLine, RemoteSegment } from '../../../../api/operations/works/works';
import type { WorkMutations } from '../../../data/online/work-mutations';

const CHANGED = 'Intanto qualcun altro l’ha cambiato: guarda com’è adesso, e correggi se serve ancora.';

/** Changes a line or hours of a work while they are as the dialog shows them. Answers what is still to be said. */
export async function asShown(
  { stillHas }: Pick<WorkMutations, 'stillHas'>,
  workId: string,
  shown: RemoteLine | RemoteSegment,
  change: () => Promise<unknown>,
): Promise<string | undefined> {
  if (!(await stillHas(workId, shown))) return CHANGED;
  const told = await change();
  return typeof told === 'string' ? told : undefined;
}
