import { expect, test } from 'vitest';
import { formatAssetCode, planBulkAssetCodes } from './asset-codes';

test.each([
  ['WC', 7, 'WC-007'],
  [' WC-- ', 12, 'WC-012'],
  ['A-B-', 1, 'A-B-001'],
  [' ', 5, '005'],
  ['TAN', 1234, 'TAN-1234'],
])('"%s" and %i make %s', (prefix, number, code) => {
  expect(formatAssetCode(prefix, number)).toBe(code);
});

test('new codes fill the gaps and pass over those in use', () => {
  expect(planBulkAssetCodes('WC', 3, ['WC-001', 'WC-003', 'wc-002', 'WC-009'])).toEqual({
    codes: ['WC-002', 'WC-004', 'WC-005'],
    skippedCodes: ['WC-001', 'WC-003'],
  });
});

test.each([0, -3, 2.5])('there is no asset number %d, nor so many assets', (number) => {
  expect(() => formatAssetCode('WC', number)).toThrow(
    new RangeError(`Asset number must be a positive integer, got ${number}`),
  );
  expect(() => planBulkAssetCodes('WC', number, [])).toThrow(
    new RangeError(`Count must be a positive integer, got ${number}`),
  );
});
