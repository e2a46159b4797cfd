import { isText } from '../../../domain/json-shape';
import type { ChecklistAnswerField, DraftValue } from '../../../domain/works/checklists/answers/checklist-draft';
import {
  numberDraftState,
  typedAnswer,
  type NumberAnswerState,
} from '../../../domain/works/checklists/answers/number-answer';
import { answerNumberText } from '../../../domain/works/checklists/decimals';
import type { FieldChecklist, FieldChecklistField } from '../../../domain/works/field-work';
import type { Edits } from '../edits';

/** A stored answer as it is edited. */
export function draftOfAnswer({ kind, answer }: Pick<ChecklistAnswerField, 'kind' | 'answer'>): DraftValue {
  const value = answer?.value;
  if (kind === 'MULTI_CHOICE') return Array.isArray(value) ? value.filter(isText) : [];
  if (kind === 'NUMBER') return answerNumberText(value);
  return isText(value) ? value : '';
}

type AskedField = Pick<ChecklistAnswerField, 'kind' | 'max' | 'min'>;

/** The answer that a draft stands for; null for none. A text stays as it was typed. */
export function answerValueOf(field: AskedField, draft: DraftValue): DraftValue | null {
  const { kind } = field;
  if (kind === 'MULTI_CHOICE') return Array.isArray(draft) && draft.length > 0 ? draft : null;
  if (!isText(draft) || !draft.trim()) return null;
  if (kind !== 'NUMBER') return draft;
  const value = typedAnswer(field, draft);
  return isText(value) ? value : null;
}

const UNREADABLE: Partial<Record<NumberAnswerState['kind'], string>> = {
  invalid: 'Scrivi un numero.',
  two: 'Scegli quale numero è.',
};

/** What is wrong with a number that is none, or may be two. It is no answer, nor does it take one back. */
export const unreadableReason = (field: AskedField, draft: unknown): string | null =>
  (field.kind === 'NUMBER' && isText(draft) && UNREADABLE[numberDraftState(field, draft).kind]) || null;

/** Those that a page of its own asks: pictures are taken in a step of theirs. */
const isAsked = ({ kind }: Pick<FieldChecklistField, 'kind'>): boolean => kind !== 'PHOTO' && kind !== 'SIGNATURE';

export interface Question {
  field: FieldChecklistField;
  /** Which checklist asks, and where in it the question stands. */
  place: string;
}

export const questionsOf = (groups: readonly FieldChecklist[]): Question[] =>
  groups.flatMap(({ name, checklist }, group) =>
    checklist.fields.filter(isAsked).map((field, index, asked) => ({
      field,
      place: [
        name,
        `domanda ${index + 1} di ${asked.length}`,
        ...(groups.length > 1 ? [`servizio ${group + 1} di ${groups.length}`] : []),
      ].join(' · '),
    })),
  );

/** Where somebody is among the questions; no field once they are through. */
export interface AskedQuestion {
  place: number;
  fieldId: string | undefined;
}

/** Where the question stands now. One that is gone leaves its place to the next. */
export function placeOf(questions: readonly Question[], { place, fieldId }: AskedQuestion): number {
  const isIt = (question: Question | undefined) => question?.field.fieldId === fieldId;
  // Two services may ask the same.
  const found = isIt(questions[place]) ? place : questions.findIndex(isIt);
  return found === -1 ? place : found;
}

/** What somebody has changed, as it is saved: null takes an answer back. */
export const changedAnswers = (
  fields: readonly (AskedField & Pick<FieldChecklistField, 'fieldId'>)[],
  edits: Edits<DraftValue>,
): Record<string, DraftValue | null> =>
  Object.fromEntries(
    fields
      .filter((field) => Object.hasOwn(edits, field.fieldId) && !unreadableReason(field, edits[field.fieldId]!.to))
      .map((field) => [field.fieldId, answerValueOf(field, edits[field.fieldId]!.to)]),
  );
