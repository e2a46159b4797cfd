import { useSyncExternalStore } from 'react';
import type { Trouble } from '../../domain/troubles/trouble';
import { troubleBoard } from './trouble-board';

/** All that is known, or what calls for somebody here. Drawn anew when that changes, not each time that somebody repeats it. */
export function useTroubles(which: 'known' | 'calls'): readonly Trouble[] {
  const { subscribe, get } = troubleBoard();
  return useSyncExternalStore(subscribe, () => get()[which]);
}
