import type { WorkStatus } from '../work-status';

/** An empty text and an empty list set no condition. */
export interface WorkListFilter {
  /** The first and the last day "YYYY-MM-DD", on the location's calendar. */
  from: string;
  to: string;
  statuses: readonly WorkStatus[];
  staffMemberIds: readonly string[];
  tagIds: readonly string[];
  customerId: string;
  contractId: string;
  notInvoiced: boolean;
  withoutContract: boolean;
  overdue: boolean;
  search: string;
}

export type WorkFilterKey = keyof WorkListFilter;

export const EMPTY_WORK_FILTER: WorkListFilter = {
  from: '',
  to: '',
  statuses: [],
  staffMemberIds: [],
  tagIds: [],
  customerId: '',
  contractId: '',
  notInvoiced: false,
  withoutContract: false,
  overdue: false,
  search: '',
};

const FILTER_KEYS = Object.keys(EMPTY_WORK_FILTER) as WorkFilterKey[];

/** The range of days counts once, as `from`. */
export const activeWorkFilterKeys = (filter: WorkListFilter) =>
  FILTER_KEYS.filter((key) => {
    if (key === 'to') return false;
    if (key === 'from') return filter.from !== '' || filter.to !== '';
    const value = filter[key];
    if (typeof value === 'boolean') return value;
    return (typeof value === 'string' ? value.trim() : value).length > 0;
  });

/** Without its first day a range of days is gone; without its last day it stays open. */
export const clearWorkFilter = (filter: WorkListFilter, key: WorkFilterKey): WorkListFilter => ({
  ...filter,
  [key]: EMPTY_WORK_FILTER[key],
  ...(key === 'from' && { to: '' }),
});

/** A contract belongs to its customer, so another customer drops it. */
export const withCustomerFilter = (filter: WorkListFilter, customerId: string): WorkListFilter =>
  customerId === filter.customerId ? filter : { ...filter, customerId, contractId: '' };

/** For those who may not read contracts. */
export const withoutContractFilters = (filter: WorkListFilter): WorkListFilter =>
  filter.contractId || filter.notInvoiced || filter.withoutContract
    ? { ...filter, contractId: '', notInvoiced: false, withoutContract: false }
    : filter;
