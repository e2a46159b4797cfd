import { isText } from '../../../json-shape';
import type { FieldChecklistField } from '../../field-work';
import { answerNumberText } from '../decimals';
import { fillableHere, isManyKind } from '../field-kinds';

/** A question with its saved answer, from the cloud or from the phone's own copy. */
export interface ChecklistAnswerField extends Omit<FieldChecklistField, 'answer' | 'reportPhrases'> {
  answer: { value: unknown; outOfRange: boolean } | null;
}

export type DraftValue = string | readonly string[];

/** Answers that are being edited, by the id of their field: several texts for the kinds that take several. */
export type ChecklistDraft = Readonly<Record<string, DraftValue>>;

const NO_TEXTS: readonly string[] = [];

export const draftValue = (draft: ChecklistDraft, { fieldId, kind }: ChecklistAnswerField): DraftValue =>
  draft[fieldId] ?? (isManyKind(kind) ? NO_TEXTS : '');

export const isEmptyValue = (value: DraftValue | null | undefined): boolean =>
  value == null || (typeof value === 'string' ? !value.trim() : value.length === 0);

function savedValue({ kind, answer }: ChecklistAnswerField): DraftValue {
  const value = answer?.value;
  if (isManyKind(kind)) return Array.isArray(value) ? value.filter(isText) : NO_TEXTS;
  if (kind === 'NUMBER') return answerNumberText(value);
  return isText(value) ? value : '';
}

export const draftFromChecklist = (fields: readonly ChecklistAnswerField[]): ChecklistDraft =>
  Object.fromEntries(fields.map((field) => [field.fieldId, savedValue(field)]));

/** Options stay in the template's order; one that the template no longer has is dropped. */
export function toggleOption(options: readonly string[], selected: readonly string[], option: string): string[] {
  const wanted = selected.includes(option) ? selected.filter((other) => other !== option) : [...selected, option];
  return options.filter((other) => wanted.includes(other));
}

function sameValue(one: DraftValue, other: DraftValue): boolean {
  if (typeof one === 'string' || typeof other === 'string') return one === other;
  return one.length === other.length && one.every((text, index) => text === other[index]);
}

/** What somebody changed here. */
export const changedFields = <Field extends ChecklistAnswerField>(
  fields: readonly Field[],
  draft: ChecklistDraft,
  saved: ChecklistDraft,
): Field[] =>
  fields.filter((field) => fillableHere(field.kind) && !sameValue(draftValue(draft, field), draftValue(saved, field)));

export const checklistDirty = (
  fields: readonly ChecklistAnswerField[],
  draft: ChecklistDraft,
  saved: ChecklistDraft,
): boolean => changedFields(fields, draft, saved).length > 0;
