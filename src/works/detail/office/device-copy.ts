import type { RemoteChecklistField, RemoteWork } from '../../../api/operations/works/works';
import type { FieldChecklistField, FieldWork } from '../../../domain/works/field-work';

const NOTHING_DUE = { netCents: 0, vatCents: 0, grossCents: 0 };

/** A task as its page shows it, by what the device knows. Only the cloud knows when it reminds of it. */
export function taskOnDevice(task: FieldWork): RemoteWork {
  const [questions] = task.checklists;
  return {
    ...task,
    tagIds: [...task.tagIds],
    assignedStaffIds: [...task.assignedStaffIds],
    assignedStaff: [...task.assignedStaff],
    // A task is nowhere but here, and nobody pays for it.
    address: null,
    contacts: [],
    lines: [],
    amount: { ...NOTHING_DUE, isOverridden: false, byVatRate: [] },
    coveredHours: null,
    remindDaysBefore: null,
    doneAt: null,
    notes: [...task.notes],
    segments: [...task.segments],
    checklistTemplateId: questions?.templateId ?? null,
    checklist: questions ? { fields: questions.checklist.fields.map(onPage) } : null,
  };
}

const onPage = ({ options, answer, ...field }: FieldChecklistField): RemoteChecklistField => ({
  ...field,
  options: [...options],
  // Given online only: none waits for a file here.
  answer: answer as RemoteChecklistField['answer'],
});
