import {
  changedFields,
  draftFromChecklist,
  draftValue,
} from '../../../../../domain/works/checklists/answers/checklist-draft';
import type {
  ChecklistAnswerField,
  ChecklistDraft,
} from '../../../../../domain/works/checklists/answers/checklist-draft';

interface ReadChecklist {
  fields: readonly ChecklistAnswerField[];
  draft: ChecklistDraft;
  /** The draft whose answers this read is the first to bring back. */
  sent: ChecklistDraft | null;
}

/** New answers from the cloud replace the draft, but for what somebody typed on while the others were being saved. */
export function draftAfterRead({ fields, draft, sent }: ReadChecklist): ChecklistDraft {
  const typedSince = sent ? changedFields(fields, draft, sent) : [];
  return {
    ...draftFromChecklist(fields),
    ...Object.fromEntries(typedSince.map((field) => [field.fieldId, draftValue(draft, field)])),
  };
}
