import { Activity, startTransition, useEffect, useState, type ReactNode } from 'react';
import { whenIdle } from '../kit/user-activity';

const QUIET_MS = 1000;
const MAX_WAIT_MS = 30_000;
/** Long enough for the slowest device. */
const REHEARSAL_MS = 5000;

/**
 * Draws a page once where nobody sees it, while nobody touches the till: whoever opens it first would otherwise wait for
 * all of its code to come up.
 */
export function Rehearsed({ children }: { children: ReactNode }) {
  const [isOn, setOn] = useState(false);
  useEffect(() => {
    let isWanted = true;
    let end: ReturnType<typeof setTimeout> | undefined;
    void whenIdle(QUIET_MS, MAX_WAIT_MS).then(() => {
      if (!isWanted) return;
      startTransition(() => setOn(true));
      end = setTimeout(() => setOn(false), REHEARSAL_MS);
    });
    return () => {
      isWanted = false;
      clearTimeout(end);
    };
  }, []);
  return isOn && <Activity mode="hidden">{children}</Activity>;
}
