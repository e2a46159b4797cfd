import type { SqliteValue } from '../binding';
import { GrowingBytes } from './growing-bytes';

/** What the page asks of its database worker. The first three take a text, the last two a statement's parameters. */
export const OPERATION = { open: 0, exec: 1, prepare: 2, release: 3, close: 4, run: 5, all: 6 } as const;
export type Operation = (typeof OPERATION)[keyof typeof OPERATION];

export const PARAMETER = { null: 0, number: 1, text: 2, blob: 3 } as const;

/** Operation, the database or statement it is meant for, and how many parameters follow. */
export const REQUEST_HEADER_BYTES = 1 + 4 + 4;

const utf8 = new TextEncoder();
const request = new GrowingBytes();

/**
 * The parameters follow the header one after the other: a byte for the kind, then a number's 8 bytes, or a length in 4
 * bytes with the content and a closing zero, as C wants its texts. The worker binds them where they lie.
 */
export function writeRequest(operation: Operation, target: number, params: readonly SqliteValue[]): Uint8Array {
  request.view.setUint8(0, operation);
  request.view.setInt32(1, target);
  request.view.setInt32(5, params.length);
  request.length = REQUEST_HEADER_BYTES;
  for (const param of params) writeParameter(param);
  return request.written();
}

function writeParameter(param: SqliteValue): void {
  if (param === null) {
    request.reserve(1);
    request.view.setUint8(request.length, PARAMETER.null);
    request.length += 1;
  } else if (typeof param === 'number') {
    request.reserve(9);
    request.view.setUint8(request.length, PARAMETER.number);
    request.view.setFloat64(request.length + 1, param);
    request.length += 9;
  } else if (typeof param === 'string') {
    request.reserve(6 + param.length * 3); // no character takes more than three bytes for each of its units
    writeContent(PARAMETER.text, utf8.encodeInto(param, request.bytes.subarray(request.length + 5)).written);
  } else if (param instanceof Uint8Array) {
    request.reserve(6 + param.length);
    request.bytes.set(param, request.length + 5);
    writeContent(PARAMETER.blob, param.length);
  } else {
    throw new TypeError(`SQLite can't store ${typeof param}`);
  }
}

/** Puts kind and length before the content that already stands in its place. */
function writeContent(kind: number, length: number): void {
  request.view.setUint8(request.length, kind);
  request.view.setInt32(request.length + 1, length);
  request.length += 5 + length;
  request.view.setUint8(request.length, 0);
  request.length += 1;
}
