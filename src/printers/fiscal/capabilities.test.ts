import { expect, it } from 'vitest';
import { expectsDigitalCopy } from './capabilities';

it.each([
  { connection: 'network', ereceiptEnabled: true, seen: null, expected: true },
  { connection: 'network', ereceiptEnabled: false, seen: 'digital', expected: true },
  { connection: 'network', ereceiptEnabled: true, seen: 'paper', expected: false },
  { connection: 'internal', ereceiptEnabled: true, seen: 'digital', expected: false },
] as const)('$connection, configured $ereceiptEnabled, seen $seen: a digital copy is due: $expected', (printer) => {
  expect(expectsDigitalCopy({ vendor: 'custom', ...printer }, printer.seen)).toBe(printer.expected);
});
