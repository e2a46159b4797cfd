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

/** For those who may not read contracts. */
export const withoutContractFilters = (filter: WorkListFilter): WorkListFilter =>
  filter.contractId || filter.notInvoiced || filter.withoutContract
    ? { ...filter, contractId: '', notInvoiced: false, withoutContract: false }
    : filter;
