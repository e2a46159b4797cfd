import { useEffect, useLayoutEffect, useSyncExternalStore } from 'react';
import { isLive } from '../../domain/order-lines/order-item';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import type { SelectionStore } from './selection-store';

/** Each asks the store its own yes-or-no question: a tap on a line redraws only the lines whose answer it changes. */
const useAnswer = (store: SelectionStore, ask: () => boolean): boolean =>
  useSyncExternalStore(store.subscribe, ask, ask);

export const useIsSelected = (store: SelectionStore, ids: readonly string[]): boolean =>
  useAnswer(store, () => ids.every((id) => store.get().includes(id)));

export const useIsSoleSelection = (store: SelectionStore, id: string): boolean =>
  useAnswer(store, () => store.get().length === 1 && store.get()[0] === id);

export const useHasSelection = (store: SelectionStore): boolean => useAnswer(store, () => store.get().length > 0);

/** Another order starts with nothing selected, and a line that was removed anywhere is no longer selected. */
export function useSelectionResets(
  store: SelectionStore,
  orderKey: string | null,
  lines: readonly WorkOrderItem[],
): void {
  useLayoutEffect(() => store.clear(), [store, orderKey]);
  useEffect(() => {
    if (store.get().length > 0) store.retain(new Set(lines.filter(isLive).map((line) => line.id)));
  }, [store, lines]);
}
