import type { LocalDb } from './local-db';

interface Memo {
  version: number;
  entries: Map<string, { answer: unknown; tables: Iterable<string> }>;
}

const memos = new WeakMap<object, Memo>();

/**
 * The answer of `read`, remembered under `key` until the next write through this connection. Everybody gets the same
 * record or list, so nobody may change it.
 */
export function cachedRead<T>(db: LocalDb | Omit<LocalDb, 'changes'>, key: string, read: () => T): T {
  if (!('changes' in db)) return read();
  const version = db.changes();
  let memo = memos.get(db);
  if (memo === undefined || memo.version !== version) {
    memo = { version, entries: new Map() };
    memos.set(db, memo);
  }
  const known = memo.entries.get(key);
  if (known) {
    db.tables.noteRead(known.tables);
    return known.answer as T;
  }
  const fresh = db.tables.reading(read);
  memo.entries.set(key, fresh);
  return fresh.answer;
}
