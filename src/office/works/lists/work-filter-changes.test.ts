import { expect, test } from 'vitest';
import { EMPTY_WORK_FILTER } from '../../../domain/works/lists/work-list-filter';
import { activeWorkFilterKeys, clearWorkFilter, withCustomerFilter } from './work-filter-changes';

const filter = {
  ...EMPTY_WORK_FILTER,
  from: '2026-03-01',
  to: '2026-03-31',
  customerId: 'rossi',
  contractId: 'c1',
  notInvoiced: true,
};

test('only what narrows the list is active, and the range of days counts once', () => {
  expect(activeWorkFilterKeys(EMPTY_WORK_FILTER)).toEqual([]);
  expect(activeWorkFilterKeys(filter)).toEqual(['from', 'customerId', 'contractId', 'notInvoiced']);
  expect(
    activeWorkFilterKeys({ ...EMPTY_WORK_FILTER, to: '2026-03-31', statuses: ['done'], overdue: true, search: '  ' }),
  ).toEqual(['from', 'statuses', 'overdue']);
});

test('the range of days is cleared whole by its first day', () => {
  expect(clearWorkFilter(filter, 'to')).toEqual({ ...filter, to: '' });
  expect(clearWorkFilter(filter, 'from')).toEqual({ ...filter, from: '', to: '' });
});

test('a contract stays with its customer', () => {
  expect(withCustomerFilter(filter, 'rossi')).toBe(filter);
  expect(withCustomerFilter(filter, 'verdi')).toEqual({ ...filter, customerId: 'verdi', contractId: '' });
});
