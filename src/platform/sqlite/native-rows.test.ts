/*
 * Checks that `fromNativeRows` turns booleans into 1 or 0, and buffers or views into exactly the
 * bytes they cover, while text and null stay as they are.
 */
import { expect, it } from 'vitest';
import { fromNativeRows } from './native-rows';

const { buffer } = new Uint8Array([9, 1, 2, 3]);

it.each([
  ['a flag', true, 1],
  ['a cleared flag', false, 0],
  ['a whole buffer', buffer, new Uint8Array([9, 1, 2, 3])],
  ['a view of part of a buffer', new DataView(buffer, 1, 2), new Uint8Array([1, 2])],
  ['a wider view', new Uint16Array(buffer, 2, 1), new Uint8Array([2, 3])],
])('reads %s as SQLite stored it', (_, native, cell) => {
  expect(fromNativeRows([{ text: 'a', cell: native, none: null }])).toEqual([{ text: 'a', cell, none: null }]);
});
