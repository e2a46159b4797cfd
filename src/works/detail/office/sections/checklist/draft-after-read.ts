import {
  changedFields,
  draftFromChecklist,
  draftValue,
  type ChecklistAnswerField,
  type ChecklistDraft,
} from '../../../../../domain/works/checklists/answers/checklist-draft';

interface ReadChecklist {
  fields: readonly ChecklistAnswerField[];
  draft: ChecklistDraft;
  /** The answers of the read before. */
  saved: ChecklistDraft;
  /** The draft that was saved last, until a read brings back something of it. */
  sent: ChecklistDraft | null;
}

/**
 * New answers from the cloud replace the draft, but for what somebody has typed and not saved. What was sent counts as
 * typed until the cloud answers something else than before.
 */
export function draftAfterRead({ fields, draft, saved, sent }: ReadChecklist): Pick<ReadChecklist, 'draft' | 'sent'> {
  const read = draftFromChecklist(fields);
  const answered = changedFields(fields, read, saved);
  const typedSince = sent ? changedFields(fields, draft, sent) : fields;
  const typed = changedFields(fields, draft, saved);
  const kept = typed.filter((field) => typedSince.includes(field) || !answered.includes(field));
  return {
    draft: { ...read, ...Object.fromEntries(kept.map((field) => [field.fieldId, draftValue(draft, field)])) },
    sent: kept.length < typed.length ? null : sent,
  };
}
