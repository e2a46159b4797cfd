import { useSyncExternalStore } from 'react';
import type { KeypadMode } from '../../domain/register/keypad';
import type { KeypadConfirmState, KeypadConfirmStore } from './keypad-confirm-store';

/** Null while no mode is chosen: what the keypad says then draws nobody again. */
export function useKeypadConfirmState({
  store,
  mode,
}: {
  store: KeypadConfirmStore;
  mode: KeypadMode | null;
}): KeypadConfirmState | null {
  const get = () => (mode === null ? null : store.get());
  return useSyncExternalStore(store.subscribe, get, get);
}
