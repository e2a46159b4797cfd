import { useSyncExternalStore } from 'react';
import type { SelectionStore } from './selection-store';

/** Each asks the store its own yes-or-no question: a tap on a line redraws only the lines whose answer it changes. */
const useAnswer = (store: SelectionStore, ask: () => boolean): boolean =>
  useSyncExternalStore(store.subscribe, ask, ask);

export const useIsSelected = (store: SelectionStore, ids: readonly string[]): boolean =>
  useAnswer(store, () => ids.every(store.has));

export const useIsSoleSelection = (store: SelectionStore, id: string): boolean =>
  useAnswer(store, () => store.get().length === 1 && store.has(id));
