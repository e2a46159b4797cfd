import type { WorkCapabilities } from '../../../../domain/works/capabilities';

/** What whoever creates the work decides about it. */
export interface Planner {
  isTask: boolean;
  /** Writes works for the office, not only their own. */
  forOffice: boolean;
  choosesCustomer: boolean;
  choosesStaff: boolean;
  writesCustomers: boolean;
  officeCustomers: boolean;
}

export const plannerOf = (kind: 'intervention' | 'task', caps: WorkCapabilities): Planner => ({
  isTask: kind === 'task',
  forOffice: caps.priority,
  choosesCustomer: kind === 'intervention' && caps.customerRead,
  choosesStaff: kind === 'task' ? caps.priority && caps.staffRead : caps.pickStaff,
  writesCustomers: caps.customerWrite,
  officeCustomers: caps.officeCustomers,
});
