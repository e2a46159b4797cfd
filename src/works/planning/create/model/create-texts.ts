import type { StaffMember } from '../../../../api/operations/works/work-planning';
import { WorkPriority } from '../../../../api/schema-enums';
import { clockLabel, wallLabel } from '../../../../domain/works/times/day-time';
import { assigneesLabel } from '../../form/assign/assignees';
import { parseRemindDays, remindSentence } from '../../form/assign/remind-days';
import type { Planner } from './planner';
import type { WorkDraft } from './work-draft';

export const PRIORITY_CHOICES = [
  { key: WorkPriority.Low, label: 'Bassa' },
  { key: WorkPriority.Medium, label: 'Media' },
  { key: WorkPriority.High, label: 'Alta' },
];

export const priorityLabel = (priority: WorkPriority): string =>
  PRIORITY_CHOICES.find(({ key }) => key === priority)?.label ?? 'Media';

/** Who does a work for which nobody was chosen. */
export function nobodyText({ isTask, forOffice }: Planner): string {
  if (!forOffice) return 'Tu';
  return isTask ? "Nessuno: è dell'ufficio" : 'Nessuno';
}

export const staffText = (planner: Planner, staff: readonly StaffMember[], chosen: readonly string[]): string =>
  assigneesLabel(staff, chosen) ?? nobodyText(planner);

/** "7 mar, 20:30 – 22:30", or both days where there are two. */
export function plannedText({ start, end }: Pick<WorkDraft, 'start' | 'end'>): string {
  if (!start || !end) return 'Da pianificare';
  return `${wallLabel(start)} – ${start.day === end.day ? clockLabel(end.minutes) : wallLabel(end)}`;
}

export function remindText({ remind }: WorkDraft): string | null {
  const days = parseRemindDays(remind);
  return days === null ? null : remindSentence(days);
}

export function createLabel({ isTask }: Planner, seriesDates: readonly string[] | null): string {
  if (!isTask) return 'Crea intervento';
  const count = seriesDates?.length ?? 1;
  return count > 1 ? `Crea ${count} mansioni` : 'Crea mansione';
}
