import { useEffect } from 'react';

/** Tells whether something is open or typed on this page that another page in its place would lose. */
export function useHold(onHold: (isHeld: boolean) => void, isHeld: boolean): void {
  useEffect(() => {
    onHold(isHeld);
    return () => onHold(false);
  }, [onHold, isHeld]);
}
