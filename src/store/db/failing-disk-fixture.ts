import type { OpenSqlite } from '../../platform/sqlite/binding';
import { openSqlite } from '../../platform/sqlite/index';

/** A disk that refuses statements when it is told to, as one does that is full or busy. */
export class FailingDisk {
  /** Answers whether this statement fails; it is asked once for each try. */
  refuses: (sql: string) => boolean = () => false;
  /** How often it has. */
  failures = 0;

  /** The next `times` statements that the pattern fits fail. */
  failNext(times: number, where = /./): void {
    let left = times;
    this.refuses = (sql) => left > 0 && where.test(sql) && left-- > 0;
  }

  /** Nothing can be written until it is told to work again. */
  fill(): void {
    this.refuses = (sql) => /^\s*(INSERT|UPDATE|DELETE|REPLACE|COMMIT|CREATE)/i.test(sql);
  }

  /** There is room again. */
  clear(): void {
    this.refuses = () => false;
  }

  readonly open: OpenSqlite = (name, location) => {
    const file = openSqlite(name, location);
    const unlessItFails =
      <Given extends [sql: string, ...unknown[]], Answer>(work: (...given: Given) => Answer) =>
      (...given: Given): Answer => {
        if (!this.refuses(given[0])) return work(...given);
        this.failures += 1;
        throw new Error('database or disk is full');
      };
    return { ...file, exec: unlessItFails(file.exec), run: unlessItFails(file.run), all: unlessItFails(file.all) };
  };
}

/**
 * Plays a piece of work once for each statement that it makes, and lets that statement fail `times` times in a row: once is
 * mended by the database itself, from twice on whoever asked has to cope. `prepare` opens everything on the disk it is
 * given, and answers the work to be played. Only the statements that `where` fits fail: a
 * rollback needs no room.
 */
export async function atEachStatement(
  times: number,
  prepare: (disk: FailingDisk) => Promise<() => void | Promise<void>>,
  where = /^(?!ROLLBACK)/,
): Promise<void> {
  for (let nth = 0, hasFailed = true; hasFailed; nth += 1) {
    const disk = new FailingDisk();
    const play = await prepare(disk);
    let count = 0;
    let left = times;
    let failed = '';
    disk.refuses = (sql) => {
      if (!where.test(sql) || (left === times && count++ < nth)) return false;
      if (left === 0) return false;
      left -= 1;
      failed = `statement ${nth}: ${sql.trim().slice(0, 120)}`;
      return true;
    };
    try {
      await play();
    } catch (error) {
      throw new Error(`After ${failed}`, { cause: error });
    }
    hasFailed = left < times;
  }
}
