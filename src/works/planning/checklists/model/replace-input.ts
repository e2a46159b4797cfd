import type {
  ChecklistFieldDef,
  ChecklistFieldInput,
  SaveChecklistTemplateInput,
} from '../../../../api/operations/works/checklists';
import { parseTypedLimit } from '../../../../domain/works/checklists/decimals';
import { isChoiceKind } from '../../../../domain/works/checklists/field-kinds';
import type { ChecklistEditorField, ChecklistEditorState, FieldChanges } from './editor-state';
import { filledOptions } from './validate-editor';

type GivenField = Omit<ChecklistFieldDef, 'id' | 'options'> & Pick<ChecklistEditorField, 'id' | 'options'>;

function fieldInput(field: GivenField): ChecklistFieldInput {
  const { id, kind, label, required, options, min, max, unit } = field;
  const isNumber = kind === 'NUMBER';
  const bound = (text: string | null) => (isNumber && text?.trim() ? text.trim() : null);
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

const EDITED = ['label', 'required', 'options', 'min', 'max', 'unit'] as const;

/** As the cloud writes them: what it has stored already isn't read once more. */
const withReadLimits = <Typed extends FieldChanges>(typed: Typed): Typed => {
  const read = (text: string) => parseTypedLimit(text) ?? text;
  const { min, max } = typed;
  return { ...typed, ...(min !== undefined && { min: read(min) }), ...(max !== undefined && { max: read(max) }) };
};

const changesSince = (before: ChecklistEditorField | undefined, field: ChecklistEditorField): FieldChanges =>
  Object.fromEntries(EDITED.filter((name) => field[name] !== before?.[name]).map((name) => [name, field[name]]));

/**
 * A save replaces the whole template, which others may have changed since the editor was opened on `start`: only what was
 * changed here goes over `base`, the template as the cloud holds it now.
 */
export function buildReplaceInput(
  state: ChecklistEditorState,
  base: Base,
  start: ChecklistEditorState,
): SaveChecklistTemplateInput {
  const theirs = new Map(base.fields.map((field) => [field.id, field]));
  const opened = new Map(start.fields.map((field) => [field.id, field]));
  const known = new Set([...state.removedIds, ...state.fields.map(({ id }) => id)]);
  const arrived = base.fields.filter(({ id }) => !known.has(id));

  function inputOf(field: ChecklistEditorField): ChecklistFieldInput[] {
    const [before, saved] = field.id === null ? [] : [opened.get(field.id), theirs.get(field.id)];
    const changes = changesSince(before, field);
    if (saved) return [fieldInput({ ...saved, ...withReadLimits(changes) })];
    // Somebody has deleted it, and nobody here has said anything about it.
    if (Object.keys(changes).length === 0) return [];
    return [fieldInput({ ...withReadLimits(field), id: takeTwin(field) })];
  }

  /** A new question that is there already comes from a save whose answer was lost: it must not be asked twice. */
  function takeTwin({ kind, label }: ChecklistEditorField): string | null {
    const at = arrived.findIndex((other) => other.kind === kind && other.label.trim() === label.trim());
    return at < 0 ? null : arrived.splice(at, 1)[0]!.id;
  }

  const fields = state.fields.flatMap(inputOf);
  return {
    ...(base.id !== null && { id: base.id }),
    name: state.name === start.name ? base.name : state.name.trim(),
    fields: [...fields, ...arrived.map(fieldInput)],
  };
}
