import type { DraftValue } from '../../../domain/works/checklists/answers/checklist-draft';
import type { AnswerValue, FieldChecklist, FieldChecklistField, FieldWork } from '../../../domain/works/field-work';
import type { FieldReply } from '../../data/gestures/copy/checklists';
import { draftOf } from '../edits';
import type { Edits } from '../edits';
import { answerValueOf, draftOfAnswer } from '../questions/answer-drafts';

/** An answer as it is edited: for pictures those that were taken. */
export type AssetDraft = DraftValue | Extract<AnswerValue, readonly unknown[]>;

/** What is asked about an asset, with what was answered about it. */
export function assetQuestions(work: FieldWork, assetId: string, workProductId: string | null): FieldChecklist[] {
  const answers = new Map(
    work.assetChecklists
      .filter((answered) => answered.assetId === assetId)
      .flatMap(({ checklist }) => checklist.fields)
      .filter(({ answer }) => answer)
      .map(({ fieldId, answer }) => [fieldId, answer]),
  );
  const isAbout = ({ perAsset, workProductIds }: FieldChecklist) =>
    perAsset && (workProductId === null || workProductIds.length === 0 || workProductIds.includes(workProductId));
  return work.checklists.filter(isAbout).map((group) => {
    const fields = group.checklist.fields.map((field) => ({ ...field, answer: answers.get(field.fieldId) ?? null }));
    return { ...group, checklist: { fields } };
  });
}

export function assetDraftOf(field: FieldChecklistField): AssetDraft {
  if (field.kind !== 'PHOTO') return draftOfAnswer(field);
  return Array.isArray(field.answer?.value) ? field.answer.value : [];
}

function valueOf({ kind }: FieldChecklistField, draft: AssetDraft): AnswerValue | null {
  if (kind === 'PHOTO') return typeof draft === 'string' || draft.length === 0 ? null : draft;
  return answerValueOf(kind, draft as DraftValue);
}

/** Signatures are given to the office on the web: waiting for one here would hold up all the other answers. */
export const isAnsweredHere = ({ kind }: FieldChecklistField): boolean => kind !== 'SIGNATURE';

export const hasMissingAnswer = (fields: readonly FieldChecklistField[], edits: Edits<AssetDraft>): boolean =>
  fields
    .filter((field) => field.required && isAnsweredHere(field))
    .some((field) => valueOf(field, draftOf(edits, field.fieldId, assetDraftOf(field))) === null);

/** What was answered on this page. An answer that was only taken away stays as it is. */
export const assetReplies = (fields: readonly FieldChecklistField[], edits: Edits<AssetDraft>): FieldReply[] =>
  fields
    .filter(({ fieldId }) => Object.hasOwn(edits, fieldId))
    .map((field) => ({ fieldId: field.fieldId, value: valueOf(field, edits[field.fieldId]!.to) }))
    .filter(({ value }) => value !== null);
