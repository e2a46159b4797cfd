import type {
  ChecklistFieldDef,
  ChecklistFieldInput,
  SaveChecklistTemplateInput,
} from '../../../../api/operations/works/checklists';
import { parseDecimalInput } from '../../../../domain/works/checklists/decimals';
import { isChoiceKind, lockedHere } from '../../../../domain/works/checklists/field-kinds';
import type { ChecklistEditorField, ChecklistEditorState } from './editor-state';
import { filledOptions } from './validate-editor';

function fieldInput(field: ChecklistEditorField | ChecklistFieldDef): ChecklistFieldInput {
  const { id, kind, label, required, options, min, max, unit } = field;
  const isNumber = kind === 'NUMBER';
  const bound = (text: string | null) => (isNumber && text?.trim() ? (parseDecimalInput(text) ?? text.trim()) : null);
  return {
    ...(id !== null && { id }),
    kind,
    label: label.trim(),
    required,
    options: isChoiceKind(kind) ? filledOptions(options) : null,
    min: bound(min),
    max: bound(max),
    unit: (isNumber && unit?.trim()) || null,
  };
}

interface Base {
  /** Null for a template that is saved for the first time. */
  id: string | null;
  name: string;
  fields: readonly ChecklistFieldDef[];
}

export const NEW_TEMPLATE: Base = { id: null, name: '', fields: [] };

/**
 * A save replaces the whole template, which others may have changed since the editor was opened on `start`: only what was
 * changed here goes over `base`, the template as the cloud holds it now.
 */
export function buildReplaceInput(
  state: ChecklistEditorState,
  base: Base,
  start?: ChecklistEditorState,
): SaveChecklistTemplateInput {
  const theirs = new Map(base.fields.map((field) => [field.id, field]));
  const untouched = new Set(start?.fields.map((field) => JSON.stringify(field)));
  const known = new Set([...state.removedIds, ...state.fields.map(({ id }) => id)]);
  const arrived = base.fields.filter(({ id }) => !known.has(id));

  function inputOf(field: ChecklistEditorField): ChecklistFieldInput[] {
    const saved = field.id === null ? undefined : theirs.get(field.id);
    if (lockedHere(field.kind) || untouched.has(JSON.stringify(field))) return saved ? [fieldInput(saved)] : [];
    return [fieldInput({ ...field, id: saved?.id ?? takeTwin(field) })];
  }

  /** A new question that is there already comes from a save whose answer was lost: it must not be asked twice. */
  function takeTwin({ kind, label }: ChecklistEditorField): string | null {
    const at = arrived.findIndex((other) => other.kind === kind && other.label.trim() === label.trim());
    return at < 0 ? null : arrived.splice(at, 1)[0]!.id;
  }

  const fields = state.fields.flatMap(inputOf);
  return {
    ...(base.id !== null && { id: base.id }),
    name: state.name === start?.name ? base.name : state.name.trim(),
    fields: [...fields, ...arrived.map(fieldInput)],
  };
}
