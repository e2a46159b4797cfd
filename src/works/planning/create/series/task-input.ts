import type { CreateRecurringWorksInput, CreateWorkInput } from '../../../../api/operations/works/work-changes';
import { WorkKind } from '../../../../api/schema-enums';
import { wallToInstant, type DayTime } from '../../../../domain/works/times/day-time';
import { parseRemindDays } from '../../form/assign/remind-days';

/** A task as the wizard holds it. */
export interface TaskDraft {
  title: string;
  instructions: string;
  start: DayTime | null;
  end: DayTime | null;
  assignedStaffIds: readonly string[];
  /** Days, as they are typed; empty for no reminder. */
  remind: string;
  checklistTemplateId: string | null;
}

/** What every task of a series shares. */
export const taskTemplate = (draft: TaskDraft): CreateRecurringWorksInput['template'] => ({
  title: draft.title.trim() || undefined,
  instructions: draft.instructions.trim() || undefined,
  assignedStaffIds: draft.assignedStaffIds.length > 0 ? [...draft.assignedStaffIds] : undefined,
  remindDaysBefore: parseRemindDays(draft.remind) ?? undefined,
  checklistTemplateId: draft.checklistTemplateId ?? undefined,
});

/** Both ends or neither: an end alone is no plan. */
export function plannedWindow(
  { start, end }: Pick<TaskDraft, 'start' | 'end'>,
  timeZone: string,
): Pick<CreateWorkInput, 'plannedStartAt' | 'plannedEndAt'> {
  const plannedStartAt = start && wallToInstant(start, timeZone);
  const plannedEndAt = end && wallToInstant(end, timeZone);
  return plannedStartAt && plannedEndAt ? { plannedStartAt, plannedEndAt } : {};
}

/** Only the office says whose task it is; anybody else's is their own. */
export const buildTaskCreateInput = (draft: TaskDraft, withStaff: boolean, timeZone: string): CreateWorkInput => ({
  kind: WorkKind.Task,
  ...taskTemplate(withStaff ? draft : { ...draft, assignedStaffIds: [] }),
  ...plannedWindow(draft, timeZone),
});
