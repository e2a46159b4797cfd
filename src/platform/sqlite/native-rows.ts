import type { SqliteValue } from './binding';

/** What a native module may hand up for a cell. */
type NativeValue = SqliteValue | boolean | ArrayBuffer | ArrayBufferView;

/** Puts the till's own values in place of those that only native code uses. */
export function fromNativeRows(rows: Record<string, NativeValue>[]): Record<string, SqliteValue>[] {
  for (const row of rows) {
    for (const column in row) {
      const cell = row[column]!;
      if (typeof cell === 'boolean') row[column] = cell ? 1 : 0;
      else if (typeof cell === 'object' && cell !== null && !(cell instanceof Uint8Array)) row[column] = toBytes(cell);
    }
  }
  return rows as Record<string, SqliteValue>[];
}

function toBytes(cell: ArrayBuffer | ArrayBufferView): Uint8Array {
  return ArrayBuffer.isView(cell)
    ? new Uint8Array(cell.buffer, cell.byteOffset, cell.byteLength)
    : new Uint8Array(cell);
}
