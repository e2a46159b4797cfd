import { useDeferredValue } from 'react';

/** More than the dialog has room for. */
const FIRST_ROWS = 12;

/** The rows to draw now: at first those that can be seen, and all of them as soon as the till has a moment. */
export function useDrawnRows<Row>(rows: readonly Row[]): readonly Row[] {
  const count = useDeferredValue(rows.length, FIRST_ROWS);
  return rows.slice(0, count);
}
