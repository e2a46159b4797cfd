import { useSyncExternalStore } from 'react';
import type { Observed } from '../../platform/observed';

/** Redraws the screen with the value. */
export const useObserved = <Value>({ subscribe, get }: Observed<Value>): Value =>
  useSyncExternalStore(subscribe, get, get);
