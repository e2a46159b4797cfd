import { expect, test } from 'vitest';
import { legacyExportSelection, sanitizeExportSelection } from './export-selection';

test('without a choice, an export is what it has always been', () => {
  const counts = legacyExportSelection().map(({ sheet, columns }) => [sheet, columns.length]);
  expect(counts).toEqual([
    ['overview', 3],
    ['locations', 8],
    ['terminals', 8],
    ['products', 7],
    ['hours', 3],
    ['payments', 7],
  ]);
});

test('a selection keeps what an export has, in the order chosen', () => {
  const selection = [
    null,
    'hours',
    { sheet: 'stock', columns: ['name'] },
    { sheet: 'payments', columns: 'date' },
    { sheet: 'payments', columns: ['plu', 7, null] },
    { sheet: 'payments', columns: ['terminal', 'date', 'plu', 'terminal'] },
    { sheet: 'payments', columns: ['amount'] },
    { sheet: 'overview', columns: ['item'] },
  ];
  expect(sanitizeExportSelection(selection)).toEqual([
    { sheet: 'payments', columns: ['terminal', 'date'] },
    { sheet: 'overview', columns: ['item'] },
  ]);
  expect(sanitizeExportSelection({ sheet: 'hours', columns: ['hour'] })).toEqual([]);
});
