/*
 * Checks that a row takes as many buttons as fit but at least one, a grid two, and that the
 * buttons keep their order.
 */
import { expect, test } from 'vitest';
import { registerButtonRows } from './button-rows';

test.each([
  ['row', 400, [7, 7, 6]],
  ['row', 40, Array(20).fill(1)],
  ['grid', 400, Array(10).fill(2)],
] as const)('20 buttons in a %s of %i dp', (arrangement, widthDp, lengths) => {
  const buttons = Array.from({ length: 20 }, (_, index) => index);
  const rows = registerButtonRows(buttons, { arrangement, widthDp });
  expect(rows.map((row) => row.length)).toEqual(lengths);
  expect(rows.flat()).toEqual(buttons);
});
