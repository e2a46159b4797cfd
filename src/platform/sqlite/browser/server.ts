/*
 * Turns one request of bytes into one answer of bytes by calling SQLite's C functions directly.
 * Each request is copied into SQLite's memory, its operation byte picks a handler, and the handler
 * appends cells behind a leading null. An error discards whatever was written and leaves its text
 * as the only cell. Database and statement handles are plain pointers that the page keeps and
 * sends back as the target. Request memory, handle slot and answer writer are shared by all
 * requests, so one must be finished before the next begins.
 */
import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { AnswerWriter } from './answer';
import { OPERATION, PARAMETER, REQUEST_HEADER_BYTES, type Operation } from './request';

/** SQLite's functions as the wasm module exports them, without the conversions of its JavaScript layer. */
interface Sqlite3Exports {
  malloc(size: number): number;
  realloc(pointer: number, size: number): number;
  sqlite3_open_v2(name: number, database: number, flags: number, vfs: number): number;
  sqlite3_close_v2(database: number): number;
  sqlite3_exec(database: number, sql: number, callback: 0, argument: 0, message: 0): number;
  sqlite3_prepare_v2(database: number, sql: number, length: number, statement: number, tail: 0): number;
  sqlite3_finalize(statement: number): number;
  sqlite3_bind_null(statement: number, index: number): number;
  sqlite3_bind_int(statement: number, index: number, value: number): number;
  sqlite3_bind_int64(statement: number, index: number, value: bigint): number;
  sqlite3_bind_double(statement: number, index: number, value: number): number;
  sqlite3_bind_text(statement: number, index: number, text: number, length: number, keep: 0): number;
  sqlite3_bind_blob(statement: number, index: number, blob: number, length: number, keep: 0): number;
  sqlite3_clear_bindings(statement: number): number;
  sqlite3_step(statement: number): number;
  sqlite3_reset(statement: number): number;
  sqlite3_stmt_status(statement: number, counter: number, reset: 0): number;
  sqlite3_changes(database: number): number;
  sqlite3_db_handle(statement: number): number;
  sqlite3_errmsg(database: number): number;
  sqlite3_column_count(statement: number): number;
  sqlite3_column_name(statement: number, column: number): number;
  sqlite3_column_type(statement: number, column: number): number;
  sqlite3_column_double(statement: number, column: number): number;
  sqlite3_column_text(statement: number, column: number): number;
  sqlite3_column_blob(statement: number, column: number): number;
  sqlite3_column_bytes(statement: number, column: number): number;
}

/**
 * Answers the page's requests. An answer's first cell is null, or the text of the error. Then come the new database or
 * statement, the number of changed rows, or the columns and every row's cells. The columns are their number and names,
 * or null when they are the same as in the statement's last answer.
 */
export function createServer({ capi, wasm }: Sqlite3Static, vfs: string): (request: Uint8Array) => Uint8Array {
  const sqlite = wasm.exports as unknown as Sqlite3Exports;
  const { SQLITE_ROW, SQLITE_DONE, SQLITE_INTEGER, SQLITE_FLOAT, SQLITE_TEXT, SQLITE_BLOB } = capi;
  const openFlags = capi.SQLITE_OPEN_READWRITE | capi.SQLITE_OPEN_CREATE;
  const vfsName = wasm.allocCString(vfs, false);
  const newHandle = sqlite.malloc(4);
  const answer = new AnswerWriter();
  /** How often each statement had been prepared anew, for a changed schema, when the page was told its columns. */
  const described = new Map<number, number>();
  const utf8 = new TextEncoder();

  /** SQLite's memory. When it has to grow, the browser empties the view of the old one. */
  let heap = wasm.heap8u();
  const currentHeap = () => (heap.length > 0 ? heap : (heap = wasm.heap8u()));

  /** The request in SQLite's memory, where its texts and blobs are read without another copy. */
  let memory = 0;
  let memoryBytes = 0;
  let view: DataView;

  // Offsets are the same in both places: `view` reads kinds, lengths and numbers from the request
  // itself, while SQLite gets pointers into the copy. Growth of SQLite's memory therefore can't
  // invalidate `view`.
  function load(request: Uint8Array): void {
    if (request.length > memoryBytes) {
      memory = sqlite.realloc(memory, request.length);
      if (memory === 0) throw new Error('out of memory');
      memoryBytes = request.length;
    }
    currentHeap().set(request, memory);
    view = new DataView(request.buffer, request.byteOffset, request.length);
  }

  // Skips the header and the first parameter's kind and length, 9 + 5 = 14 bytes. The zero that
  // closes each text ends it for C.
  const textParameter = () => memory + REQUEST_HEADER_BYTES + 5;

  // SQLite keeps the message with the connection, so it has to be fetched before another call on
  // that connection replaces it.
  function check(database: number, result: number): void {
    if (result === 0) return;
    throw new Error(database === 0 ? 'database is not open' : wasm.cstrToJs(sqlite.sqlite3_errmsg(database))!);
  }

  // With null, 5 and 'ab' as parameters, the kinds lie at 9, 10 and 19; the text's length is at
  // 20, its content at 24, and its closing zero at 26.
  function bind(statement: number): void {
    const count = view.getInt32(5);
    let at = REQUEST_HEADER_BYTES;
    for (let index = 1; index <= count; index++) {
      const kind = view.getUint8(at++);
      let result: number;
      if (kind === PARAMETER.null) {
        result = sqlite.sqlite3_bind_null(statement, index);
      } else if (kind === PARAMETER.number) {
        result = bindNumber(statement, index, view.getFloat64(at));
        at += 8;
      } else {
        const length = view.getInt32(at);
        const content = memory + at + 4;
        // The final 0 tells SQLite not to copy: the content must stay where it is until the
        // bindings are cleared. An empty blob still has a pointer other than zero, so it doesn't
        // become NULL.
        result =
          kind === PARAMETER.text
            ? sqlite.sqlite3_bind_text(statement, index, content, length, 0)
            : sqlite.sqlite3_bind_blob(statement, index, content, length, 0);
        at += 5 + length;
      }
      if (result !== 0) check(sqlite.sqlite3_db_handle(statement), result);
    }
  }

  // Whole numbers go in as integers, so that a text column gets "5" and not "5.0". 5 fits 32 bits;
  // 3000000000 wraps to -1294967296 under `| 0` and takes the 64-bit way; 2.5 and whole numbers
  // beyond the safe range are bound as doubles.
  function bindNumber(statement: number, index: number, value: number): number {
    if (value === (value | 0)) return sqlite.sqlite3_bind_int(statement, index, value);
    if (Number.isSafeInteger(value)) return sqlite.sqlite3_bind_int64(statement, index, BigInt(value));
    return sqlite.sqlite3_bind_double(statement, index, value);
  }

  function step(statement: number): boolean {
    const result = sqlite.sqlite3_step(statement);
    if (result === SQLITE_ROW) return true;
    if (result !== SQLITE_DONE) check(sqlite.sqlite3_db_handle(statement), result);
    return false;
  }

  // Reset and clearing also follow a failure, so the kept statement is ready to run again and
  // holds no pointers into memory that the next request overwrites. The error's text has been read
  // by then.
  function execute(statement: number, read: () => void): void {
    try {
      bind(statement);
      read();
    } finally {
      sqlite.sqlite3_reset(statement);
      sqlite.sqlite3_clear_bindings(statement);
    }
  }

  function writeCell(statement: number, column: number): void {
    const type = sqlite.sqlite3_column_type(statement, column);
    if (type === SQLITE_INTEGER || type === SQLITE_FLOAT) {
      answer.number(sqlite.sqlite3_column_double(statement, column));
    } else if (type === SQLITE_TEXT) {
      const text = sqlite.sqlite3_column_text(statement, column);
      // The text is fetched first, as that may convert the value and make the memory grow; only
      // then are the heap's view and the byte count right.
      answer.text(currentHeap(), text, sqlite.sqlite3_column_bytes(statement, column));
    } else if (type === SQLITE_BLOB) {
      const blob = sqlite.sqlite3_column_blob(statement, column);
      answer.blob(currentHeap(), blob, sqlite.sqlite3_column_bytes(statement, column));
    } else {
      answer.null();
    }
  }

  function writeColumns(statement: number, count: number): void {
    answer.number(count);
    for (let column = 0; column < count; column++) {
      const name = sqlite.sqlite3_column_name(statement, column);
      answer.text(currentHeap(), name, wasm.cstrlen(name)!);
    }
  }

  function writeRows(statement: number): void {
    // Only the first step notices a changed schema, and the columns may have changed with it.
    let isRow = step(statement);
    const columns = sqlite.sqlite3_column_count(statement);
    const prepared = sqlite.sqlite3_stmt_status(statement, capi.SQLITE_STMTSTATUS_REPREPARE, 0);
    // A new statement has no entry, and undefined differs from 0, so its columns are written. The
    // next answer compares 0 with 0 and sends null, until a changed schema raises the count to 1.
    if (described.get(statement) === prepared) answer.null();
    else writeColumns(statement, columns);
    while (isRow) {
      // Nothing separates the rows; the page cuts them by the number of columns.
      for (let column = 0; column < columns; column++) writeCell(statement, column);
      isRow = step(statement);
    }
    // Noted only after the last row: if a step fails, the answer with the columns is discarded,
    // and the next one must bring them again.
    described.set(statement, prepared);
  }

  const operations: Record<Operation, (target: number) => void> = {
    [OPERATION.open]: () => {
      const result = sqlite.sqlite3_open_v2(textParameter(), newHandle, openFlags, vfsName);
      const database = wasm.peekPtr(newHandle) as number;
      try {
        check(database, result);
      } catch (error) {
        // Even a failed open can leave a connection behind, which holds the error's text and must
        // be closed after that is read.
        sqlite.sqlite3_close_v2(database);
        throw error;
      }
      answer.number(database);
    },
    [OPERATION.exec]: (database) => check(database, sqlite.sqlite3_exec(database, textParameter(), 0, 0, 0)),
    [OPERATION.prepare]: (database) => {
      check(database, sqlite.sqlite3_prepare_v2(database, textParameter(), -1, newHandle, 0));
      answer.number(wasm.peekPtr(newHandle) as number);
    },
    [OPERATION.release]: (statement) => {
      // SQLite may give a later statement the same address, and an old entry would then withhold
      // columns the page has never seen.
      described.delete(statement);
      sqlite.sqlite3_finalize(statement);
    },
    [OPERATION.close]: (database) => check(database, sqlite.sqlite3_close_v2(database)),
    [OPERATION.run]: (statement) =>
      execute(statement, () => {
        // Steps to the end even if the statement yields rows, which are dropped; the count is read
        // after that.
        while (step(statement));
        answer.number(sqlite.sqlite3_changes(sqlite.sqlite3_db_handle(statement)));
      }),
    [OPERATION.all]: (statement) => execute(statement, () => writeRows(statement)),
  };

  return (request) => {
    answer.begin();
    answer.null();
    try {
      load(request);
      operations[view.getUint8(0) as Operation](view.getInt32(1));
    } catch (error) {
      const message = utf8.encode(error instanceof Error ? error.message : String(error));
      answer.begin();
      answer.text(message, 0, message.length);
    }
    // These bytes are the writer's own memory, good only until the next request begins.
    return answer.finish();
  };
}
