import type { LocalDb } from '../../../src/store/local-db';

/** The app was closed, or the device went dark, while it worked on its database. */
export class TillDied extends Error {
  override readonly name = 'TillDied';
}

/** The database of an app that may die: `lives` is asked before every statement. */
export function mortalDb(db: LocalDb, lives: () => boolean): LocalDb {
  const ifItLives =
    <Given extends unknown[], Result>(work: (...given: Given) => Result) =>
    (...given: Given): Result => {
      if (!lives()) throw new TillDied();
      return work(...given);
    };
  return {
    ...db,
    exec: ifItLives(db.exec),
    run: ifItLives(db.run),
    all: ifItLives(db.all) as LocalDb['all'],
    transaction: ifItLives((body) =>
      db.transaction(() => {
        const result = body();
        // The last moment at which nothing of it stands yet.
        if (!lives()) throw new TillDied();
        return result;
      }),
    ) as LocalDb['transaction'],
  };
}
