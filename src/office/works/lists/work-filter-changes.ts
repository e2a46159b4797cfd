import { EMPTY_WORK_FILTER, type WorkListFilter } from '../../../domain/works/lists/work-list-filter';

export type WorkFilterKey = keyof WorkListFilter;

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
