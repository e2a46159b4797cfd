import {
  type DraftValue,
  type ChecklistAnswerField,
} from '../../../../../domain/works/checklists/answers/checklist-draft';

export const YES_NO = [
  { id: 'yes', label: 'Sì' },
  { id: 'no', label: 'No' },
  { id: 'na', label: 'N.A.' },
] as const;

type AnsweredField = Pick<ChecklistAnswerField, 'kind' | 'unit'>;

/** An answer to read; empty without one. */
export function answerText({ kind, unit }: AnsweredField, value: DraftValue): string {
  if (typeof value !== 'string') return value.join(', ');
  if (kind === 'YES_NO') return YES_NO.find(({ id }) => id === value)?.label ?? '';
  if (!value.trim()) return '';
  return kind === 'NUMBER' && unit ? `${value} ${unit}` : value;
}

/** What was taken with a camera or on the glass, which only the web shows. */
export function mediaText(kind: 'PHOTO' | 'SIGNATURE', { length }: DraftValue): string {
  if (kind === 'SIGNATURE') return length > 0 ? 'Firmata.' : 'Non firmata.';
  if (length === 0) return 'Nessuna foto.';
  return length === 1 ? '1 foto allegata.' : `${length} foto allegate.`;
}
