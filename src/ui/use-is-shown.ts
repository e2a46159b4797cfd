import { useEffect, useRef, type RefObject } from 'react';

/** False once what asks is gone: whoever gets a late answer then has something else in front. */
export function useIsShown(): Readonly<RefObject<boolean>> {
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);
  return isShown;
}
