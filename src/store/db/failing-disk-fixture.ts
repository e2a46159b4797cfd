import type { OpenSqlite } from '../../platform/sqlite/binding';
import { openSqlite } from '../../platform/sqlite/index';

/** A disk that refuses statements when it is told to, as one does that is full or busy. */
export class FailingDisk {
  /** Answers whether this statement fails; it is asked once for each try. */
  refuses: (sql: string) => boolean = () => false;

  /** The next `times` statements that the pattern fits fail. */
  failNext(times: number, where = /./): void {
    let left = times;
    this.refuses = (sql) => left > 0 && where.test(sql) && left-- > 0;
  }

  readonly open: OpenSqlite = (name, location) => {
    const file = openSqlite(name, location);
    const unlessItFails =
      <Given extends [sql: string, ...unknown[]], Answer>(work: (...given: Given) => Answer) =>
      (...given: Given): Answer => {
        if (this.refuses(given[0])) throw new Error('database or disk is full');
        return work(...given);
      };
    return { ...file, exec: unlessItFails(file.exec), run: unlessItFails(file.run), all: unlessItFails(file.all) };
  };
}
