import { startTransition, useEffect, useState } from 'react';

/** How many parts of a page to draw now: the first at once, and one more each time the till has a moment. */
export function useOneByOne(count: number): number {
  const [drawn, setDrawn] = useState(1);
  useEffect(() => {
    if (drawn < count) startTransition(() => setDrawn(drawn + 1));
  }, [drawn, count]);
  return Math.min(drawn, count);
}
