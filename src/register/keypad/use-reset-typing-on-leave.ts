import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import type { KeypadMode } from '../../domain/register/keypad';
import type { SelectionStore } from '../selection/selection-store';
import type { KeypadConfirmStore } from './keypad-confirm-store';

/** Whoever comes back to the register, perhaps somebody else, must not apply what was half typed. */
export function useResetTypingOnLeave(
  setMode: (mode: KeypadMode | null) => void,
  store: KeypadConfirmStore,
  selection: SelectionStore,
): void {
  useFocusEffect(
    useCallback(
      () => () => {
        setMode(null);
        store.set(null);
        selection.clear();
      },
      [setMode, store, selection],
    ),
  );
}
