import { useTill } from '../../../ui/navigation/till';
import { useWorkTags } from '../../data/online/use-works';

/** In the work's order; null while they are read. */
export function useTagNames(tagIds: readonly string[]): string[] | null {
  const { state } = useWorkTags(useTill().locationId, tagIds.length > 0);
  if (state.status !== 'ready') return null;
  const names = new Map(state.data.map(({ id, name }) => [id, name]));
  return tagIds.flatMap((id) => names.get(id) ?? []);
}
