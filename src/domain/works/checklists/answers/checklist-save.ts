import { fillableHere } from '../field-kinds';
import {
  changedFields,
  draftValue,
  isEmptyValue,
  type ChecklistAnswerField,
  type ChecklistDraft,
  type DraftValue,
} from './checklist-draft';
import { numberDraftState, typedAnswer, type NumberAnswerState } from './number-answer';

export interface MissingField {
  fieldId: string;
  label: string;
  /** Can't be answered here. */
  fromWeb: boolean;
}

/** Null takes the saved answer away. */
export interface ChecklistAnswer {
  fieldId: string;
  value: DraftValue | null;
}

export const missingRequired = (fields: readonly ChecklistAnswerField[], draft: ChecklistDraft): MissingField[] =>
  fields
    .filter((field) => field.required && isEmptyValue(draftValue(draft, field)))
    .map(({ fieldId, label, kind }) => ({ fieldId, label, fromWeb: !fillableHere(kind) }));

export function missingText(missing: readonly MissingField[]): string {
  const labels = missing.map(({ label, fromWeb }) => (fromWeb ? `${label} (si compila dal web)` : label));
  return `Rispondi prima ai campi obbligatori: ${labels.join(', ')}.`;
}

interface ChecklistSaveRequest {
  fields: readonly ChecklistAnswerField[];
  draft: ChecklistDraft;
  saved: ChecklistDraft;
  /** The work is being closed, not only saved: only then every required answer must be there. */
  complete: boolean;
}

export type ChecklistSave =
  | { ok: true; answers: ChecklistAnswer[] }
  | { ok: false; problem: 'invalid_number'; fieldIds: string[] }
  | { ok: false; problem: 'missing'; missing: MissingField[] };

export function prepareChecklistSave({ fields, draft, saved, complete }: ChecklistSaveRequest): ChecklistSave {
  const invalid = fields.filter((field) => {
    const value = draftValue(draft, field);
    return field.kind === 'NUMBER' && typeof value === 'string' && isNoNumber(numberDraftState(field, value));
  });
  if (invalid.length > 0) {
    return { ok: false, problem: 'invalid_number', fieldIds: invalid.map(({ fieldId }) => fieldId) };
  }
  const missing = complete ? missingRequired(fields, draft) : [];
  if (missing.length > 0) return { ok: false, problem: 'missing', missing };

  const answers = changedFields(fields, draft, saved).map((field) => {
    const value = draftValue(draft, field);
    return { fieldId: field.fieldId, value: isEmptyValue(value) ? null : sentValue(field, value) };
  });
  return { ok: true, answers };
}

const isNoNumber = ({ kind }: NumberAnswerState) => kind === 'invalid' || kind === 'two';

function sentValue(field: ChecklistAnswerField, value: DraftValue): DraftValue {
  if (typeof value !== 'string') return [...value];
  if (field.kind === 'NUMBER') return typedAnswer(field, value) ?? value;
  return field.kind === 'TEXT' ? value.trim() : value;
}
