import type { CreateWorkInput } from '../../../../api/operations/works/work-changes';
import type { MyChangedCustomer, WorkCustomerAddress } from '../../../../api/operations/works/work-customers';
import { WorkPriority } from '../../../../api/schema-enums';
import { addMinutes, wallDiffMinutes, type DayTime } from '../../../../domain/works/times/day-time';
import { hasUnsavedChanges } from '../../form/unsaved-changes';
import { proposedEndWall } from '../../form/when/proposed-window';
import { plannedWindow, type TaskDraft } from '../series/task-input';
import { DEFAULT_TASK_SERIES, type TaskSeriesDraft } from '../series/task-series';
import type { Planner } from './planner';

/** Everything that the wizard asks about a work. */
export interface WorkDraft extends TaskDraft {
  customer: MyChangedCustomer | null;
  addressId: string | null;
  priority: WorkPriority;
  repeats: boolean;
  series: TaskSeriesDraft;
}

export const EMPTY_DRAFT: WorkDraft = {
  customer: null,
  addressId: null,
  title: '',
  instructions: '',
  start: null,
  end: null,
  priority: WorkPriority.Medium,
  assignedStaffIds: [],
  remind: '',
  checklistTemplateId: null,
  repeats: false,
  series: DEFAULT_TASK_SERIES,
};

/** Where the work is done has to be chosen, unless there is only one place. */
export const withCustomer = (customer: MyChangedCustomer): Partial<WorkDraft> => ({
  customer,
  addressId: customer.addresses.length === 1 ? customer.addresses[0]!.id : null,
});

export const withNewCustomer = (customer: MyChangedCustomer): Partial<WorkDraft> => ({
  customer,
  addressId: customer.addresses[0]?.id ?? null,
});

export const withNewAddress = (customer: MyChangedCustomer, address: WorkCustomerAddress): Partial<WorkDraft> => ({
  customer: { ...customer, addresses: [...customer.addresses, address] },
  addressId: address.id,
});

export const chosenAddress = ({ customer, addressId }: WorkDraft) =>
  customer?.addresses.find(({ id }) => id === addressId) ?? null;

/** The end follows, so that the work stays as long as it was. */
export function withStart({ start, end }: Pick<WorkDraft, 'start' | 'end'>, moved: DayTime): Partial<WorkDraft> {
  const isSound = start !== null && end !== null && wallDiffMinutes(start, end) > 0;
  return { start: moved, end: isSound ? addMinutes(end, wallDiffMinutes(start, moved)) : proposedEndWall(moved) };
}

const formValues = ({ title, instructions, customer, ...draft }: WorkDraft) => ({
  ...draft,
  title: title.trim(),
  description: instructions,
  customerId: customer?.id ?? null,
});

/** How a series would repeat is nothing to lose while the task doesn't. */
export const isUnsaved = (draft: WorkDraft, first: WorkDraft): boolean =>
  hasUnsavedChanges(formValues(first), formValues(draft)) ||
  draft.assignedStaffIds.length > 0 ||
  draft.remind !== '' ||
  draft.checklistTemplateId !== null ||
  draft.repeats;

export const interventionInput = (draft: WorkDraft, planner: Planner, timeZone: string): CreateWorkInput => ({
  title: draft.title.trim() || undefined,
  instructions: draft.instructions.trim(),
  ...plannedWindow(draft, timeZone),
  customerId: draft.customer?.id,
  addressId: draft.addressId ?? undefined,
  priority: planner.forOffice ? draft.priority : undefined,
  assignedStaffIds: planner.choosesStaff && draft.assignedStaffIds.length > 0 ? [...draft.assignedStaffIds] : undefined,
});
