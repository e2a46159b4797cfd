import { messageOf } from '../../domain/message-of';
import { steadyNow } from '../../platform/steady-clock';
import type { LocalDb } from '../local-db';
import { readUserVersion } from './migrate';
import { openNativeDb } from './open';

export interface ContractCheckResult {
  name: string;
  ok: boolean;
  /** What was found, or why the check failed. */
  detail: string;
}

type OpenDb = (name: string) => LocalDb;

/** Answers what it found in the scratch file, and throws when a promise isn't kept. */
type Check = (db: LocalDb, reopen: () => LocalDb) => string;

const SCRATCH_FILE = 'local-db-contract-check.sqlite';

/**
 * Tries out, on this very device, what the till takes for granted of its database. It works on a file of its own, never
 * on the till's, and doesn't throw.
 */
export function runDeviceChecks(openDb: OpenDb = openNativeDb): ContractCheckResult[] {
  return Object.entries(CHECKS).map(([name, check]) => {
    try {
      return { name, ok: true, detail: runOnScratchFile(check, openDb) };
    } catch (error) {
      return { name, ok: false, detail: messageOf(error) };
    }
  });
}

function runOnScratchFile(check: Check, openDb: OpenDb): string {
  let db: LocalDb | null = openDb(SCRATCH_FILE);
  const reopen = () => {
    db?.close();
    db = null;
    return (db = openDb(SCRATCH_FILE));
  };
  try {
    return check(db, reopen);
  } finally {
    db?.close();
  }
}

function assert(condition: boolean, message: string): asserts condition {
  if (!condition) throw new Error(message);
}

function assertEqual(actual: unknown, wanted: unknown, label: string): void {
  const [got, expected] = [JSON.stringify(actual), JSON.stringify(wanted)];
  assert(got === expected, `${label}: got ${got}, wanted ${expected}`);
}

function assertThrows(step: () => void, pattern: RegExp, label: string): void {
  let message: string;
  try {
    step();
  } catch (error) {
    message = messageOf(error);
    assert(pattern.test(message), `${label}: threw «${message}», which does not match ${pattern}`);
    return;
  }
  throw new Error(`${label}: did not throw`);
}

function makeTable(db: LocalDb, name: string, columns: string): void {
  db.exec(`DROP TABLE IF EXISTS ${name}`);
  db.exec(`CREATE TABLE ${name} (${columns})`);
}

const CHECKS: Record<string, Check> = {
  'PRAGMA user_version (B1.12)': (db) => {
    const rows = db.all('PRAGMA user_version');
    assert(rows.length === 1, `PRAGMA user_version returned ${rows.length} rows, wanted 1`);
    const original = readUserVersion(db);
    assert(Number.isInteger(original) && original >= 0, `readUserVersion answered ${original}`);
    db.exec('PRAGMA user_version = 4242');
    assertEqual(readUserVersion(db), 4242, 'the written version reads back');
    db.exec(`PRAGMA user_version = ${original}`);
    assertEqual(readUserVersion(db), original, 'the original version is restored');
    return `the version reads back through the SQLite binding: row ${JSON.stringify(rows[0])}, version ${original}`;
  },

  'DDL / write / read / rollback': (db) => {
    makeTable(db, 't', 'id TEXT PRIMARY KEY, n INTEGER NOT NULL');
    assertEqual(db.run('INSERT INTO t (id, n) VALUES (?, ?)', ['a', 1]), 1, 'rowsAffected');
    assertEqual(db.all('SELECT id, n FROM t'), [{ id: 'a', n: 1 }], 'read back');
    const failing = () =>
      db.transaction(() => {
        db.run('INSERT INTO t (id, n) VALUES (?, ?)', ['b', 2]);
        throw new Error('boom');
      });
    assertThrows(failing, /boom/, 'the caller error survives the rollback');
    assertEqual(db.all('SELECT id FROM t'), [{ id: 'a' }], 'the failed transaction rolled back');
    return 'DDL, write, read, rollback';
  },

  'commit durevole dopo close()': (db, reopen) => {
    makeTable(db, 't', 'id TEXT PRIMARY KEY, n INTEGER NOT NULL');
    const inner = db.transaction(() => {
      db.run('INSERT INTO t (id, n) VALUES (?, ?)', ['a', 1]);
      return db.run('INSERT INTO t (id, n) VALUES (?, ?)', ['b', 2]);
    });
    assertEqual(inner, 1, 'the transaction returns the inner value');
    const kept = reopen().all('SELECT id FROM t ORDER BY id');
    assertEqual(kept, [{ id: 'a' }, { id: 'b' }], 'the rows survived close() and reopen');
    return 'COMMIT persists across close()';
  },

  'transazioni annidate': (db, reopen) => {
    makeTable(db, 't', 'id TEXT PRIMARY KEY');
    db.transaction(() => {
      db.run('INSERT INTO t (id) VALUES (?)', ['outer']);
      const failing = () =>
        db.transaction(() => {
          db.run('INSERT INTO t (id) VALUES (?)', ['inner']);
          throw new Error('inner boom');
        });
      assertThrows(failing, /inner boom/, 'the inner error reaches the caller');
    });
    assertEqual(reopen().all('SELECT id FROM t'), [{ id: 'outer' }], 'only the inner work was undone');
    return 'SAVEPOINT / ROLLBACK TO / RELEASE';
  },

  'foreign key': (db) => {
    assertEqual(db.all('PRAGMA foreign_keys'), [{ foreign_keys: 1 }], 'the open pragma took');
    db.exec('DROP TABLE IF EXISTS child');
    makeTable(db, 'parent', 'id TEXT PRIMARY KEY');
    makeTable(db, 'child', 'id TEXT PRIMARY KEY, parent_id TEXT NOT NULL REFERENCES parent (id)');
    const dangling = () => db.run('INSERT INTO child (id, parent_id) VALUES (?, ?)', ['c', 'nobody']);
    assertThrows(dangling, /FOREIGN KEY/i, 'a dangling reference is refused');
    return 'PRAGMA foreign_keys = ON is enforced';
  },

  'file temporanei in memoria': (db) => {
    assertEqual(db.all('PRAGMA temp_store'), [{ temp_store: 2 }], 'the open pragma took');
    return 'PRAGMA temp_store = MEMORY';
  },

  'forma della riga': (db) => {
    makeTable(db, 'shapes', 'i INTEGER, t TEXT, b BLOB, empty INTEGER');
    const values = [42, 'text', new Uint8Array([1, 2, 3]), null];
    db.run('INSERT INTO shapes (i, t, b, empty) VALUES (?, ?, ?, ?)', values);
    const row = db.all('SELECT i, t, b, empty FROM shapes')[0]!;
    assertEqual(typeof row.i, 'number', 'INTEGER is a number');
    assertEqual(typeof row.t, 'string', 'TEXT is a string');
    assert(row.b instanceof Uint8Array, `BLOB is ${Object.prototype.toString.call(row.b)}, wanted a Uint8Array`);
    assertEqual(row.empty, null, 'NULL is null');
    return 'the row shape agrees with that of Node: number, string, Uint8Array, null';
  },

  'run sincrona': (db) => {
    makeTable(db, 'sync_probe', 'id TEXT PRIMARY KEY');
    const changed: unknown = db.run('INSERT INTO sync_probe (id) VALUES (?)', ['now']);
    const rows = db.all('SELECT id FROM sync_probe');
    assert(typeof changed === 'number', 'run() returns a number, not a thenable');
    assertEqual(rows, [{ id: 'now' }], 'the row is readable in the same tick');
    return 'run is synchronous: written and read in the same tick, nothing awaited';
  },

  '1.000 insert in transazione': (db) => {
    makeTable(db, 'bulk', 'id INTEGER PRIMARY KEY, label TEXT');
    const startedMs = steadyNow();
    db.transaction(() => {
      for (let i = 0; i < 1000; i++) db.run('INSERT INTO bulk (id, label) VALUES (?, ?)', [i, `row-${i}`]);
    });
    const elapsed = Math.round(steadyNow() - startedMs);
    const count = db.all<{ n: number }>('SELECT count(*) AS n FROM bulk')[0]!.n;
    assertEqual(count, 1000, 'every insert landed');
    return `${count} inserts in one transaction: ${elapsed} ms`;
  },
};
