import type { LocalDb, SqlValue } from '../../src/store/local-db';

export interface HotPath {
  name: string;
  /** What the till does; `run` counts up, for paths that need something new each time. */
  path: (db: LocalDb, run: number) => unknown;
  /** The SQL that it can't do without, when that is not simply the SQL that it runs. */
  bare?: (db: LocalDb, run: number) => unknown;
  /** Puts things back, off the clock. */
  after?: (db: LocalDb) => void;
  runs?: number;
}

export interface Comparison {
  name: string;
  pathMs: number;
  bareMs: number;
}

/** The path and its bare SQL by turns, so that whatever else the machine does slows both. */
export async function compare(db: LocalDb, { name, path, bare, after, runs = 200 }: HotPath): Promise<Comparison> {
  await path(db, 0);
  after?.(db);
  const sql = bare ?? (await statementsOf(db, path, after));
  const times = { path: [] as number[], bare: [] as number[] };
  for (let run = 1; run <= runs; run += 1) {
    times.path.push(await timed(() => path(db, run)));
    after?.(db);
    times.bare.push(await timed(() => sql(db, run)));
    after?.(db);
  }
  return { name, pathMs: median(times.path), bareMs: median(times.bare) };
}

async function timed(work: () => unknown): Promise<number> {
  const start = performance.now();
  const result = work();
  if (result instanceof Promise) await result;
  return performance.now() - start;
}

export const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!;

/** Runs the path once with somebody listening; answers the same statements with nothing around them. */
async function statementsOf(db: LocalDb, path: HotPath['path'], after: HotPath['after']): Promise<() => void> {
  let statements: (() => unknown)[] = [];
  const heard = <Result>(statement: () => Result): Result => {
    statements.push(statement);
    return statement();
  };
  const listening: LocalDb = {
    ...db,
    exec: (sql) => heard(() => db.exec(sql)),
    run: (sql, params) => heard(() => db.run(sql, params)),
    all: <Row>(sql: string, params?: readonly SqlValue[]) => heard(() => db.all<Row>(sql, params)),
    transaction(body) {
      const before = statements;
      const inside: typeof statements = [];
      before.push(() => db.transaction(() => inside.forEach((statement) => statement())));
      statements = inside;
      try {
        return db.transaction(body);
      } finally {
        statements = before;
      }
    },
  };
  // The first time a connection is used, it also fills what it remembers.
  await path(listening, -2);
  after?.(db);
  statements.length = 0;
  await path(listening, -1);
  after?.(db);
  return () => statements.forEach((statement) => statement());
}

/** The till right after something was written: nothing that was read of orders and customers is remembered. */
export function afterAWrite(db: LocalDb): LocalDb {
  let writes = 0;
  return { ...db, changes: () => (writes += 1) };
}
