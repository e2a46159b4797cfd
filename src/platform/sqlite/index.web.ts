import wasm from '@sqlite.org/sqlite-wasm/sqlite3.wasm';
import type { OpenSqlite, PrepareSqlite, SqliteValue } from './binding';
import { AnswerReader } from './browser/answer';
import { Channel, createSharedMemory, GOODBYE, PAGE } from './browser/channel';
import type { WorkerStart, WorkerStarted } from './browser/database.worker';
import { OPERATION, writeRequest, type Operation } from './browser/request';
import { DatabaseInUseError } from './database-in-use';
import { StatementCache } from './statement-cache';

let channel: Channel | null = null;
let preparing: Promise<void> | null = null;

/** Fails with a `DatabaseInUseError` while another tab has the till open; it may be tried again. */
export const prepareSqlite: PrepareSqlite = () =>
  (preparing ??= startWorker().catch((error: unknown) => {
    preparing = null;
    throw error;
  }));

async function startWorker(): Promise<void> {
  const memory = createSharedMemory();
  const worker = newWorker();
  const started = await new Promise<WorkerStarted>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<WorkerStarted>) => resolve(data);
    worker.onerror = ({ message }) => resolve({ state: 'failed', message });
    worker.postMessage({ memory, wasm: new URL(wasm, window.location.href).href } satisfies WorkerStart);
  });
  if (started.state === 'ready') {
    channel = new Channel(memory, PAGE);
    window.addEventListener('pagehide', sayGoodbye);
    // Otherwise the browser may throw away unsent orders when the disk fills up.
    void navigator.storage.persist();
    return;
  }
  worker.terminate();
  throw started.state === 'in use' ? new DatabaseInUseError() : new Error(started.message);
}

/** The page's head has one at hand, for the first to ask. */
function newWorker(): Worker {
  const { idleWorker } = window;
  if (!idleWorker) return new Worker(new URL('./browser/database.worker', window.location.href));
  window.idleWorker = undefined;
  const program = require.unstable_resolveWorker('./browser/database.worker');
  idleWorker.postMessage(new URL(program, window.location.href).href);
  return idleWorker;
}

/** A worker that sleeps until the next request is left alone for two seconds before the browser ends it, lock and all. */
function sayGoodbye(): void {
  channel?.send(GOODBYE);
  channel = null;
  // The browser may keep the page for its back button, but not the worker.
  window.addEventListener('pageshow', () => window.location.reload());
}

function ask(operation: Operation, target: number, params: readonly SqliteValue[]): AnswerReader {
  if (channel === null) throw new Error('The browser has no database before prepareSqlite has answered');
  channel.send(writeRequest(operation, target, params));
  const answer = new AnswerReader(channel.receive());
  const failure = answer.next();
  if (failure !== null) throw new Error(String(failure));
  return answer;
}

interface Statement {
  id: number;
  columns: string[];
  /** Copied for each row, so that the engine knows its columns at once. */
  emptyRow: Record<string, SqliteValue>;
}

function readRows(statement: Statement, answer: AnswerReader): Record<string, SqliteValue>[] {
  const changedColumns = answer.next() as number | null;
  if (changedColumns !== null) {
    statement.columns = Array.from({ length: changedColumns }, () => answer.next() as string);
    statement.emptyRow = Object.fromEntries(statement.columns.map((column) => [column, null]));
  }
  const { columns, emptyRow } = statement;
  const rows: Record<string, SqliteValue>[] = [];
  while (answer.hasMore()) {
    const row = { ...emptyRow };
    for (const column of columns) row[column] = answer.next();
    rows.push(row);
  }
  return rows;
}

export const openSqlite: OpenSqlite = (name, location = '') => {
  const path = name === ':memory:' ? name : `${location}/${name}`;
  let database = ask(OPERATION.open, 0, [path]).next() as number;
  // The pool has no shared memory for the write-ahead log, and needs none: this connection is the file's only one.
  ask(OPERATION.exec, database, ['PRAGMA locking_mode = EXCLUSIVE']);
  const statements = new StatementCache<Statement>(
    (sql) => ({ id: ask(OPERATION.prepare, database, [sql]).next() as number, columns: [], emptyRow: {} }),
    ({ id }) => ask(OPERATION.release, id, []),
  );
  return {
    exec: (sql) => void ask(OPERATION.exec, database, [sql]),
    run: (sql, params) => ask(OPERATION.run, statements.get(sql).id, params).next() as number,
    all: (sql, params) => {
      const statement = statements.get(sql);
      return readRows(statement, ask(OPERATION.all, statement.id, params));
    },
    close: () => {
      statements.clear();
      ask(OPERATION.close, database, []);
      database = 0;
    },
  };
};
