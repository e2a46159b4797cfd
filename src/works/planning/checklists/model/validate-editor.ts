import { compareDecimals, parseTypedLimit } from '../../../../domain/works/checklists/decimals';
import { isChoiceKind, lockedHere } from '../../../../domain/works/checklists/field-kinds';
import type { ChecklistEditorField, ChecklistEditorState } from './editor-state';

type FieldProblem = 'label_missing' | 'options_missing' | 'range_invalid' | 'range_inverted';

export type ChecklistEditorProblem = { kind: 'name_missing' } | { kind: FieldProblem; fieldKey: string };

export const filledOptions = (options: readonly string[]): string[] =>
  options.map((option) => option.trim()).filter(Boolean);

function optionsProblem({ options }: ChecklistEditorField): FieldProblem[] {
  const filled = filledOptions(options);
  return filled.length === 0 || new Set(filled).size < filled.length ? ['options_missing'] : [];
}

function rangeProblem({ min, max }: ChecklistEditorField): FieldProblem[] {
  const bounds = [min, max].filter((bound) => bound.trim()).map(parseTypedLimit);
  if (bounds.includes(null)) return ['range_invalid'];
  const [low, high] = bounds;
  return low && high && compareDecimals(low, high) > 0 ? ['range_inverted'] : [];
}

function fieldProblems(field: ChecklistEditorField): FieldProblem[] {
  if (lockedHere(field.kind)) return [];
  return [
    ...(field.label.trim() ? [] : (['label_missing'] as const)),
    ...(isChoiceKind(field.kind) ? optionsProblem(field) : []),
    ...(field.kind === 'NUMBER' ? rangeProblem(field) : []),
  ];
}

/** Empty when the template may be saved. */
export const validateEditor = ({ name, fields }: ChecklistEditorState): ChecklistEditorProblem[] => [
  ...(name.trim() ? [] : [{ kind: 'name_missing' } as const]),
  ...fields.flatMap((field) => fieldProblems(field).map((kind) => ({ kind, fieldKey: field.key }))),
];
