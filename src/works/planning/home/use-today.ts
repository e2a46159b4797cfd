import { useEffect, useMemo, useReducer } from 'react';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import { subscribeToForeground } from '../../../platform/foreground/subscribe-to-foreground';
import { houseNow } from '../../../store/server-clock';

export const dayNow = (timeZone: string) => dayOfInstant(houseNow(), timeZone) ?? '1970-01-01';

/** The location's day. It only moves on when somebody takes the till up again: never under their hands. */
export function useToday(timeZone: string): string {
  const [returns, returned] = useReducer((before: number) => before + 1, 0);
  useEffect(() => subscribeToForeground(returned), []);
  // oxlint-disable-next-line react/exhaustive-deps -- each return asks the clock again
  return useMemo(() => dayNow(timeZone), [timeZone, returns]);
}
