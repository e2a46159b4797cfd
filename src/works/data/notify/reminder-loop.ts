import { log } from '../../../platform/log';
import { StoredRead } from '../../../store/db/stored-read';
import type { LocalDb } from '../../../store/local-db';

const SETTLE_MS = 1000;

/** One after the other, also when the till moves to another location: the last one's reminders stand. */
let lastPass = Promise.resolve();

const loops = new Set<() => void>();

/** Reminds of what there is already: until now the device wasn't allowed to. */
export function remindFromNowOn(): void {
  for (const remindSoon of loops) remindSoon();
}

/** Soon does `remind` with what `read` finds on the device, and again each time that this has changed. Answers how to stop. */
export function followWithReminders<Plan>(
  db: LocalDb,
  read: (db: LocalDb) => Plan,
  remind: (plan: Plan) => Promise<void>,
): () => void {
  const stored = new StoredRead(db);
  let isStopped = false;
  let isWaiting = false;

  async function run(): Promise<void> {
    isWaiting = false;
    if (isStopped) return;
    try {
      await remind(stored.read(read));
    } catch (error) {
      log.warn('promemoria: non riprogrammati, si riprova al prossimo cambio', error);
    }
  }

  function remindSoon(): void {
    if (isWaiting) return;
    isWaiting = true;
    lastPass = lastPass.then(run);
  }

  const timer = setTimeout(remindSoon, SETTLE_MS);
  const stopFollowing = stored.follow(remindSoon, SETTLE_MS);
  loops.add(remindSoon);
  return () => {
    isStopped = true;
    clearTimeout(timer);
    stopFollowing();
    loops.delete(remindSoon);
  };
}
