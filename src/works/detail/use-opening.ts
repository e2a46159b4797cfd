import { useCallback, useState } from 'react';

export interface Opening<What extends object> {
  opening: What | null;
  open: (what: What) => void;
  close: (mine: What) => void;
}

/**
 * At most one thing is open. Each opening is an object of its own, so that an answer which comes late closes what it
 * belongs to, and nothing that was opened since.
 */
export function useOpening<What extends object>(): Opening<What> {
  const [opening, open] = useState<What | null>(null);
  const close = useCallback((mine: What) => open((now) => (now === mine ? null : now)), []);
  return { opening, open, close };
}
