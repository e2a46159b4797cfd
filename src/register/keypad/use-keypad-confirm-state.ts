import type { KeypadMode } from '../../domain/register/keypad';
import { useObserved } from '../../ui/kit/observed';
import type { KeypadConfirmState, KeypadConfirmStore } from './keypad-confirm-store';

/** Null while no mode is chosen. */
export function useKeypadConfirmState({
  store,
  mode,
}: {
  store: KeypadConfirmStore;
  mode: KeypadMode | null;
}): KeypadConfirmState | null {
  const state = useObserved(store);
  return mode === null ? null : state;
}
