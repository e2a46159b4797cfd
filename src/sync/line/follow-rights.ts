import type { LocalDb } from '../../store/local-db';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { StoredRead } from '../../store/db/stored-read';
import { resumeInNameOf } from '../outbox/queue/command-moves';

const readRights = (db: LocalDb, locationId: string): ReadonlyMap<string, string> => {
  const rows = db.all<{ userId: string; keys: string }>(
    'SELECT user_id AS userId, keys_json AS keys FROM till_account_permission WHERE location_id = ?',
    [locationId],
  );
  return new Map(rows.map(({ userId, keys }) => [userId, keys]));
};

/**
 * What somebody was refused for want of a right goes again in their own name when the office has changed their rights,
 * whoever is at work by then. Calls `onResumed` when anything does. Answers how to stop it.
 */
export function followRights(db: LocalDb, locationId: string, onResumed: () => void): () => void {
  const stored = new StoredRead(db);
  const read = () => stored.read(() => readRights(db, locationId));
  let rights: ReadonlyMap<string, string> = new Map();
  void onceDiskIsWell(() => void (rights = read()));
  return stored.follow(() => {
    const before = rights;
    rights = read();
    const changed = [...rights].filter(([userId, keys]) => before.get(userId) !== keys).map(([userId]) => userId);
    void onceDiskIsWell(() => {
      if (resumeInNameOf(db, changed) > 0) onResumed();
    });
  });
}
