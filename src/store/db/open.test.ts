import { beforeEach, describe, expect, it } from 'vitest';
import { cachedRead } from '../read-cache';
import type { LocalDb } from '../local-db';
import { DiskError } from './disk-error';
import { atEachStatement, FailingDisk } from './failing-disk-fixture';
import { openNativeDb } from './open';

let db: LocalDb;
const names = () => db.all<{ name: string }>('SELECT name FROM t ORDER BY rowid').map(({ name }) => name);
const insert = (name: string) => db.run('INSERT INTO t VALUES (?)', [name]);

beforeEach(() => {
  db = openNativeDb(':memory:');
  db.exec('CREATE TABLE t (name TEXT UNIQUE REFERENCES t (name) DEFERRABLE INITIALLY DEFERRED)');
});

it('counts every write that was asked for, and no read or commit', () => {
  const moved = (step: () => void) => {
    const before = db.changes();
    try {
      step();
    } catch {}
    return db.changes() - before;
  };
  expect(openNativeDb(':memory:').changes()).toBe(0);
  expect(moved(() => db.exec('CREATE TABLE u (a)'))).toBe(1);
  expect(moved(() => db.exec('nonsense'))).toBe(1);
  expect(moved(() => expect(db.run('DELETE FROM t')).toBe(0))).toBe(1);
  expect(moved(() => db.all('SELECT * FROM t'))).toBe(0);
  expect(moved(() => db.transaction(() => db.transaction(() => {})))).toBe(0);
});

it('stores whole numbers as such, whatever their size', () => {
  expect(db.all('SELECT typeof(?) AS large, typeof(?) AS small, typeof(?) AS fraction', [2 ** 40, -3, 0.5])).toEqual([
    { large: 'integer', small: 'integer', fraction: 'real' },
  ]);
});

describe('a transaction', () => {
  it('whose commit is refused leaves nothing, and the next one works', () => {
    expect(() =>
      db.transaction(() => {
        insert('kept by itself');
        db.run("UPDATE t SET name = 'a' WHERE name = 'kept by itself'");
        db.exec('CREATE TABLE child (name REFERENCES t (name) DEFERRABLE INITIALLY DEFERRED)');
        db.run("INSERT INTO child VALUES ('nobody')");
      }),
    ).toThrow('FOREIGN KEY');
    db.transaction(() => insert('next'));
    expect(names()).toEqual(['next']);
  });

  it('keeps nothing of itself when SQLite undid it as a whole, even if the error is caught', () => {
    insert('before');
    const outer = () =>
      db.transaction(() => {
        insert('lost');
        const inner = () => db.transaction(() => db.run("INSERT OR ROLLBACK INTO t VALUES ('before')"));
        expect(inner).toThrow('UNIQUE');
        insert('after');
      });
    expect(outer).toThrow(DiskError);
    db.transaction(() => insert('next'));
    expect(names()).toEqual(['before', 'next']);
  });

  it.each([
    ['all of it', (body: () => void) => db.transaction(body)],
    ['one level', (body: () => void) => db.transaction(() => expect(() => db.transaction(body)).toThrow('boom'))],
  ])('forgets what was read in it when %s is undone', (_, run) => {
    const read = () => cachedRead(db, 'names', names);
    try {
      run(() => {
        insert('undone');
        expect(read()).toEqual(['undone']);
        throw new Error('boom');
      });
    } catch {}
    expect(read()).toEqual([]);
  });
});

describe('a disk that fails', () => {
  const failingDb = () => {
    const disk = new FailingDisk();
    const till = openNativeDb(':memory:', undefined, disk.open);
    till.exec('CREATE TABLE t (name)');
    return { disk, till, read: () => till.all<{ name: string }>('SELECT name FROM t').map(({ name }) => name) };
  };

  it.each([/INSERT/, /SELECT/, /BEGIN/, /SAVEPOINT/, /RELEASE/, /COMMIT/])('once at %s does no harm', (where) => {
    const { disk, till, read } = failingDb();
    disk.failNext(1, where);
    till.transaction(() => {
      till.run("INSERT INTO t VALUES ('a')");
      till.transaction(() => till.run("INSERT INTO t VALUES ('b')"));
      expect(read()).toEqual(['a', 'b']);
    });
    expect(read()).toEqual(['a', 'b']);
  });

  it('for longer stores nothing, and says whose fault it is', () => {
    const { disk, till, read } = failingDb();
    const write = () => till.transaction(() => till.run("INSERT INTO t VALUES ('a')"));
    disk.failNext(2, /INSERT/);
    expect(write).toThrow(DiskError);
    disk.failNext(2, /COMMIT/);
    expect(write).toThrow(DiskError);
    expect(read()).toEqual([]);
    write();
    expect(read()).toEqual(['a']);
  });

  it.each([1, 2])('%i times at any statement leaves all of a transaction or nothing', (times) =>
    atEachStatement(times, async (disk) => {
      const till = openNativeDb(':memory:', undefined, disk.open);
      till.exec('CREATE TABLE t (name)');
      return () => {
        let isDone = false;
        try {
          till.transaction(() => {
            till.run("INSERT INTO t VALUES ('a')");
            till.transaction(() => till.run("INSERT INTO t VALUES ('b')"));
          });
          isDone = true;
        } catch (error) {
          expect(error).toBeInstanceOf(DiskError);
        }
        disk.clear();
        expect(till.all('SELECT name FROM t')).toHaveLength(isDone ? 2 : 0);
        expect(isDone || times > 1).toBe(true);
      };
    }),
  );

  it('for so long that nothing can be undone loses nothing that is written later', () => {
    const { disk, till, read } = failingDb();
    const broken = () =>
      till.transaction(() => {
        till.run("INSERT INTO t VALUES ('half')");
        disk.refuses = () => true;
        till.run("INSERT INTO t VALUES ('done')");
      });
    expect(broken).toThrow(DiskError);
    expect(read).toThrow(DiskError);
    disk.clear();
    till.run("INSERT INTO t VALUES ('later')");
    till.transaction(() => till.run("INSERT INTO t VALUES ('latest')"));
    expect(read()).toEqual(['later', 'latest']);
  });

  it('and took the whole transaction with it gets no second half of it', () => {
    const { disk, till, read } = failingDb();
    const lost = () =>
      till.transaction(() => {
        till.run("INSERT INTO t VALUES ('first half')");
        // SQLite rolls back by itself when it can't go on.
        till.exec('ROLLBACK');
        disk.failNext(1, /second/);
        till.run("INSERT INTO t VALUES ('second half')");
      });
    expect(lost).toThrow(DiskError);
    expect(read()).toEqual([]);
  });
});
