import { useCallback, useRef, useState } from 'react';

/**
 * Whether a piece of work is under way, and what starts one: asked for meanwhile, it is dropped. Two taps may both
 * arrive before the screen has been drawn again, so the flag that is drawn can't be the one that decides.
 */
export function useOneAtATime(): [busy: boolean, run: (work: () => Promise<void>) => Promise<void>] {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);
  const run = useCallback(async (work: () => Promise<void>) => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    try {
      await work();
    } finally {
      running.current = false;
      setBusy(false);
    }
  }, []);
  return [busy, run];
}
