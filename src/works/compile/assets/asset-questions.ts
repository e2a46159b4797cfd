import type { DraftValue } from '../../../domain/works/checklists/answers/checklist-draft';
import type { AnswerValue, FieldChecklist, FieldChecklistField, FieldWork } from '../../../domain/works/field-work';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import type { FieldReply } from '../../data/gestures/copy/checklists';
import { draftOf, type Edits } from '../edits';
import { namedProblem } from '../named-problem';
import { answerValueOf, draftOfAnswer, unreadableReason } from '../questions/answer-drafts';

/** An answer as it is edited: for pictures those that were taken. */
export type AssetDraft = DraftValue | Extract<AnswerValue, readonly unknown[]>;

/** What the services ask about an asset, with what was answered about it. */
export function assetQuestions(
  work: FieldWork,
  assetId: string,
  ...services: readonly (string | null)[]
): FieldChecklist[] {
  const answers = new Map(
    work.assetChecklists
      .filter((answered) => answered.assetId === assetId)
      .flatMap(({ checklist }) => checklist.fields)
      .filter(({ answer }) => answer)
      .map(({ fieldId, answer }) => [fieldId, answer]),
  );
  const isAbout = ({ perAsset, workProductIds }: FieldChecklist) =>
    perAsset && (workProductIds.length === 0 || services.some((id) => id === null || workProductIds.includes(id)));
  return work.checklists.filter(isAbout).map((group) => {
    const fields = group.checklist.fields.map((field) => ({ ...field, answer: answers.get(field.fieldId) ?? null }));
    return { ...group, checklist: { fields } };
  });
}

export function assetDraftOf(field: FieldChecklistField): AssetDraft {
  if (field.kind !== 'PHOTO') return draftOfAnswer(field);
  return Array.isArray(field.answer?.value) ? field.answer.value : [];
}

function valueOf(field: FieldChecklistField, draft: AssetDraft): AnswerValue | null {
  if (field.kind === 'PHOTO') return typeof draft === 'string' || draft.length === 0 ? null : draft;
  return answerValueOf(field, draft as DraftValue);
}

/** Signatures are given to the office on the web: waiting for one here would hold up all the other answers. */
export const isAnsweredHere = ({ kind }: FieldChecklistField): boolean => kind !== 'SIGNATURE';

/** Why the page can't be saved yet; null when it can. */
export function unsavedProblem(fields: readonly FieldChecklistField[], edits: Edits<AssetDraft>): FormProblem | null {
  const asked = fields
    .filter(isAnsweredHere)
    .map((field) => ({ field, draft: draftOf(edits, field.fieldId, assetDraftOf(field)) }));
  for (const { field, draft } of asked) {
    const unreadable = unreadableReason(field, draft);
    if (unreadable) return { text: namedProblem(field.label, unreadable), part: field.fieldId };
  }
  const missing = asked.find(({ field, draft }) => field.required && valueOf(field, draft) === null);
  return missing
    ? { text: 'Rispondi alle domande obbligatorie e scatta le foto richieste.', part: missing.field.fieldId }
    : null;
}

/** What was answered on this page. An answer that was only taken away stays as it is. */
export const assetReplies = (fields: readonly FieldChecklistField[], edits: Edits<AssetDraft>): FieldReply[] =>
  fields
    .filter(({ fieldId }) => Object.hasOwn(edits, fieldId))
    .map((field) => ({ fieldId: field.fieldId, value: valueOf(field, edits[field.fieldId]!.to) }))
    .filter(({ value }) => value !== null);
