import { useSyncExternalStore } from 'react';
import type { KeypadMode } from '../../domain/register/keypad';
import type { KeypadConfirmState, KeypadConfirmStore } from './keypad-confirm-store';

/** Null while no mode is chosen. */
export function useKeypadConfirmState({
  store,
  mode,
}: {
  store: KeypadConfirmStore;
  mode: KeypadMode | null;
}): KeypadConfirmState | null {
  const state = useSyncExternalStore(store.subscribe, store.get, store.get);
  return mode === null ? null : state;
}
