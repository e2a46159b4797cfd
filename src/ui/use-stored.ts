import { useCallback, useState, useSyncExternalStore } from 'react';
import { StoredRead } from '../store/db/stored-read';
import type { LocalDb } from '../store/local-db';
import { useTill } from './navigation/till';

/**
 * Answers what `read` finds on the device, and reads again by itself once something that it stands on has changed, or
 * `asked` names something else. Until then the answer stays the same object. A page with a long list says how often it may
 * be read again.
 */
export function useStored<Answer>(
  read: (db: LocalDb) => Answer,
  asked: readonly unknown[] = [],
  { everyMs = 0 } = {},
): Answer {
  const { db } = useTill();
  const [kept] = useState(() => new KeptAnswer<Answer>());
  const follow = useCallback((changed: () => void) => kept.stored(db).follow(changed, everyMs), [kept, db, everyMs]);
  useSyncExternalStore(follow, kept.round, kept.round);
  return kept.answer(db, read, asked);
}

class KeptAnswer<Answer> {
  private held: { db: LocalDb; stored: StoredRead } | null = null;
  private last: { asked: readonly unknown[]; answer: Answer } | null = null;
  private rounds = 0;

  stored(db: LocalDb): StoredRead {
    if (this.held?.db !== db) {
      this.held = { db, stored: new StoredRead(db) };
      this.last = null;
    }
    return this.held.stored;
  }

  /** Another number once the answer is out of date. */
  readonly round = (): number => {
    if (this.last && !this.held!.stored.isCurrent()) {
      this.last = null;
      this.rounds += 1;
    }
    return this.rounds;
  };

  answer(db: LocalDb, read: (db: LocalDb) => Answer, asked: readonly unknown[]): Answer {
    const stored = this.stored(db);
    if (!this.last || this.last.asked.some((one, index) => one !== asked[index])) {
      this.last = { asked, answer: stored.read(read) };
    }
    return this.last.answer;
  }
}
