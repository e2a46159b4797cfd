import type { RowView } from './row-views';

/** The Tab key follows the order of the elements, and the focus its element: here every row has one of its own. */
export function useRowViews(keys: readonly string[], _data: unknown): RowView[] {
  return keys.map((view, place) => ({ view, place }));
}
