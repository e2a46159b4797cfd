import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { msSince, thisMoment } from '../../platform/steady-clock';
import { lastUserActivity } from '../../ui/kit/user-activity';
import { keychainStorage } from '../session/auth';
import { keepLastTouch } from '../session/last-touch';

const CHECK_MS = 30_000;

/** Calls `lock` once nobody has touched the till for so many minutes, counted from now at the earliest. Answers how to stop. */
export function startAutoLock(minutes: number, lock: () => void): () => void {
  const start = thisMoment();
  let kept: typeof start | null = null;
  const check = () => {
    const touch = lastUserActivity();
    if (touch && touch !== kept) keepLastTouch(keychainStorage, touch.wallMs);
    kept = touch;
    const idleMs = Math.min(msSince(start), msSince(touch ?? start));
    if (idleMs >= minutes * 60_000) lock();
  };
  check();
  const timer = setInterval(check, CHECK_MS);
  // A tablet that sleeps runs no timers, and the touch that follows its waking must not pass for work.
  const stopWatching = subscribeToForeground(check);
  return () => {
    clearInterval(timer);
    stopWatching();
  };
}
