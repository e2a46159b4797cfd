import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { lastUserActivityAt } from '../../ui/kit/user-activity';
import { lockTill } from '../session/linked-accounts/till-accounts';

const CHECK_MS = 30_000;

/** Locks the till once nobody has touched it for so many minutes, counted from now at the earliest. Answers how to stop. */
export function startAutoLock(minutes: number): () => void {
  const startedAt = Date.now();
  const check = () => {
    if (Date.now() - Math.max(lastUserActivityAt(), startedAt) >= minutes * 60_000) lockTill();
  };
  const timer = setInterval(check, CHECK_MS);
  // A tablet that sleeps runs no timers, and the touch that follows its waking must not pass for work.
  const stopWatching = subscribeToForeground(check);
  return () => {
    clearInterval(timer);
    stopWatching();
  };
}
