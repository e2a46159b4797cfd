import wasm from '@sqlite.org/sqlite-wasm/sqlite3.wasm';
import type { BoundParameter, BoundValue, OpenSqlite, PrepareSqlite } from './binding';
import { AnswerReader } from './browser/answer';
import { Channel, createSharedMemory, PAGE } from './browser/channel';
import type { WorkerStart, WorkerStarted } from './browser/database.worker';
import { OPERATION, writeRequest } from './browser/request';
import type { Operation } from './browser/request';
import { DatabaseInUseError } from './database-in-use';
import { StatementCache } from './statement-cache';

console.log('WASM', wasm);
let channel: Channel | null = null;

export const prepareSqlite: PrepareSqlite = async () => {
  const memory = createSharedMemory();
  const worker = new Worker(new URL('./browser/database.worker', window.location.href));
  const started = await new Promise<WorkerStarted>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<WorkerStarted>) => resolve(data);
    worker.onerror = ({ message }) => resolve({ state: 'failed', message });
    worker.postMessage({ memory, wasm } satisfies WorkerStart);
  });
  if (started.state === 'ready') {
    channel = new Channel(memory, PAGE);
    return;
  }
  worker.terminate();
  throw started.state === 'in use' ? new DatabaseInUseError() : new Error(started.message);
};

function ask(operation: Operation, target: number, params: readonly BoundParameter[]): AnswerReader {
  if (channel === null) throw new Error('The browser has no database before prepareSqlite has answered');
  channel.send(writeRequest(operation, target, params));
  const answer = new AnswerReader(channel.receive());
  const failure = answer.next();
  if (failure !== null) throw new Error(String(failure));
  return answer;
}

function readRows(answer: AnswerReader): Record<string, BoundValue>[] {
  const columns = Array.from({ length: answer.next() as number }, () => answer.next() as string);
  // Copied for each row, so that the engine knows its columns at once.
  const empty: Record<string, BoundValue> = Object.fromEntries(columns.map((column) => [column, null]));
  const rows: Record<string, BoundValue>[] = [];
  while (answer.hasMore()) {
    const row = { ...empty };
    for (const column of columns) row[column] = answer.next();
    rows.push(row);
  }
  return rows;
}

export const openSqlite: OpenSqlite = (name, location = '') => {
  const path = name === ':memory:' ? name : `${location}/${name}`;
  const database = ask(OPERATION.open, 0, [path]).next() as number;
  // The pool has no shared memory for the write-ahead log, and needs none: this connection is the file's only one.
  ask(OPERATION.exec, database, ['PRAGMA locking_mode = EXCLUSIVE']);
  const statements = new StatementCache<number>(
    (sql) => ask(OPERATION.prepare, database, [sql]).next() as number,
    (statement) => ask(OPERATION.release, statement, []),
  );
  return {
    exec: (sql) => void ask(OPERATION.exec, database, [sql]),
    run: (sql, params) => ask(OPERATION.run, statements.get(sql), params).next() as number,
    all: (sql, params) => readRows(ask(OPERATION.all, statements.get(sql), params)),
    close: () => {
      statements.clear();
      ask(OPERATION.close, database, []);
    },
  };
};
