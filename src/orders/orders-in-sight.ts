import { onceDiskIsWell } from '../store/db/once-disk-is-well';
import { StoredRead } from '../store/db/stored-read';
import type { LocalDb } from '../store/local-db';

const REFRESH_MS = 30_000;

/** What a page of orders reads: again after each change, and for the minutes that it tells as they go by. */
export class OrdersInSight {
  private readonly stored: StoredRead;
  private wasLeft = false;

  constructor(db: LocalDb) {
    this.stored = new StoredRead(db);
  }

  read<Answer>(read: () => Answer): Answer {
    return this.stored.read(read);
  }

  /**
   * Somebody looks at the page, until the function that it answers is called. A long list is read again only once in
   * `everyMs`: at rush hour orders change several times a second.
   */
  follow(readAgain: () => void, { everyMs = 0, onTick }: { everyMs?: number; onTick?: () => void } = {}): () => void {
    const readOnceItCan = () => void onceDiskIsWell(readAgain);
    // Reading again what was read a moment ago would draw the whole page twice before it shows.
    if (this.wasLeft || !this.stored.isCurrent()) readOnceItCan();
    const stop = this.stored.follow(readOnceItCan, everyMs);
    const regularly = setInterval(() => {
      readOnceItCan();
      onTick?.();
    }, REFRESH_MS);
    return () => {
      this.wasLeft = true;
      stop();
      clearInterval(regularly);
    };
  }
}
