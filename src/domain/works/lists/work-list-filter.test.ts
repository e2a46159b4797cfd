import { expect, test } from 'vitest';
import { EMPTY_WORK_FILTER, withoutContractFilters } from './work-list-filter';

const filter = { ...EMPTY_WORK_FILTER, customerId: 'rossi', contractId: 'c1', notInvoiced: true };

test('who may not read contracts filters by nothing that tells of them', () => {
  expect(withoutContractFilters({ ...filter, withoutContract: true })).toEqual({
    ...filter,
    contractId: '',
    notInvoiced: false,
  });
  expect(withoutContractFilters(EMPTY_WORK_FILTER)).toBe(EMPTY_WORK_FILTER);
});
