import './import-meta-url';
import sqlite3InitModule, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { Channel, WORKER } from './channel';
import { createServer } from './server';

export interface WorkerStart {
  memory: SharedArrayBuffer;
  /** The address of SQLite's wasm file. */
  wasm: string;
}

export type WorkerStarted = { state: 'ready' } | { state: 'in use' } | { state: 'failed'; message: string };

const LOCK = 'till-database';
/** A browser takes up to two seconds to clear away the worker of a page that crashed or was replaced. */
const LOCK_PATIENCE_MS = 3000;

/** The till's file and the one for trying out the device, each with its journals. */
const POOL_FILES = 8;

// Of SQLite's own ways to keep files in a browser only the pool is used; the others would start workers.
Object.assign(globalThis, { sqlite3ApiConfig: { disable: { vfs: { opfs: true, 'opfs-wl': true } } } });

const loadSqlite = sqlite3InitModule as (options: { locateFile: () => string }) => Promise<Sqlite3Static>;

const report = (started: WorkerStarted) => self.postMessage(started);

/** Held for as long as this worker lives; the browser gives it back when the tab closes or crashes. */
async function lockDatabase(): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const signal = AbortSignal.timeout(LOCK_PATIENCE_MS);
    const untilTheEnd = () => {
      resolve(true);
      return new Promise<never>(() => {});
    };
    navigator.locks.request(LOCK, { signal }, untilTheEnd).catch((error: unknown) => {
      if (signal.aborted) resolve(false);
      else reject(error);
    });
  });
}

async function start({ memory, wasm }: WorkerStart): Promise<void> {
  if (!(await lockDatabase())) return report({ state: 'in use' });
  const sqlite3 = await loadSqlite({ locateFile: () => wasm });
  const pool = await sqlite3.installOpfsSAHPoolVfs({ initialCapacity: POOL_FILES, preserveOnInitFailure: true });
  const answer = createServer(sqlite3, pool.vfsName);
  const channel = new Channel(memory, WORKER);
  report({ state: 'ready' });
  for (let request = channel.receive(); request.length > 0; request = channel.receive()) channel.send(answer(request));
  self.close();
}

self.onmessage = ({ data }: MessageEvent<WorkerStart>) => {
  start(data).catch((error: unknown) => report({ state: 'failed', message: String(error) }));
};
