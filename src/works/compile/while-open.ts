import { useLayoutEffect, useRef, type RefObject } from 'react';

/** The latest of what a window was given; null once it is closed, so that nothing late reaches whoever opened it. */
export function useWhileOpen<Given>(given: Given): RefObject<Given | null> {
  const latest = useRef<Given | null>(null);
  useLayoutEffect(() => {
    latest.current = given;
    return () => {
      latest.current = null;
    };
  });
  return latest;
}
