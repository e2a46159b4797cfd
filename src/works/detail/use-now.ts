import { useEffect, useMemo, useReducer } from 'react';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { houseNow } from '../../store/server-clock';

/** The time when `shown` came to be as it is, or when somebody took the till up again after that. */
export function useNow(shown: unknown): Date {
  const [returns, returned] = useReducer((before: number) => before + 1, 0);
  useEffect(() => subscribeToForeground(returned), []);
  // oxlint-disable-next-line react/exhaustive-deps -- each change asks the clock again
  return useMemo(() => houseNow(), [shown, returns]);
}
