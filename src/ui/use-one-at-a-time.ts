import { useCallback, useRef, useState } from 'react';

/**
 * Whether a piece of work is under way, and what starts one: asked for meanwhile, it is dropped. Two taps may both
 * arrive before the screen has been drawn again, so the flag that is drawn can't be the one that decides. What spends
 * something and stays on the screen rests for `restMs` afterwards, until whoever tapped can have seen what became of it.
 */
export function useOneAtATime(restMs = 0): [busy: boolean, run: (work: () => Promise<void>) => Promise<void>] {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);
  const run = useCallback(
    async (work: () => Promise<void>) => {
      if (running.current) return;
      running.current = true;
      setBusy(true);
      try {
        await work();
      } finally {
        if (restMs > 0) await new Promise((resolve) => setTimeout(resolve, restMs));
        running.current = false;
        setBusy(false);
      }
    },
    [restMs],
  );
  return [busy, run];
}
