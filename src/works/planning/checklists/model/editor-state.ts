import type { ChecklistTemplate } from '../../../../api/operations/works/checklists';
import type { ChecklistFieldKind } from '../../../../api/schema-enums';
import { answerNumberText } from '../../../../domain/works/checklists/decimals';
import { lockedHere, type EDITABLE_KINDS } from '../../../../domain/works/checklists/field-kinds';

/** A question as it is being edited: bounds and unit as they are typed, empty for none. */
export interface ChecklistEditorField {
  /** The id, or a key of its own until the question is saved. */
  key: string;
  id: string | null;
  kind: ChecklistFieldKind;
  label: string;
  required: boolean;
  options: readonly string[];
  /** One that is typed, but not yet among them. */
  newOption: string;
  min: string;
  max: string;
  unit: string;
  hasAnswers: boolean;
}

export interface ChecklistEditorState {
  name: string;
  fields: readonly ChecklistEditorField[];
  /** Saved questions that were taken out. */
  removedIds: readonly string[];
}

export type FieldChanges = Partial<
  Pick<ChecklistEditorField, 'label' | 'required' | 'options' | 'newOption' | 'min' | 'max' | 'unit'>
>;

export const EMPTY_EDITOR: ChecklistEditorState = { name: '', fields: [], removedIds: [] };

export const editorStateFromTemplate = ({ name, fields }: ChecklistTemplate): ChecklistEditorState => ({
  name,
  removedIds: [],
  fields: fields.map(({ id, kind, label, required, options, min, max, unit, hasAnswers }) => ({
    key: id,
    id,
    kind,
    label,
    required,
    options,
    newOption: '',
    min: answerNumberText(min),
    max: answerNumberText(max),
    unit: unit ?? '',
    hasAnswers,
  })),
});

export function addEditorField(
  state: ChecklistEditorState,
  kind: (typeof EDITABLE_KINDS)[number],
  key: string,
): ChecklistEditorState {
  const blank = {
    label: '',
    required: false,
    options: [],
    newOption: '',
    min: '',
    max: '',
    unit: '',
    hasAnswers: false,
  };
  return { ...state, fields: [...state.fields, { key, id: null, kind, ...blank }] };
}

export const patchEditorField = (
  state: ChecklistEditorState,
  key: string,
  changes: FieldChanges,
): ChecklistEditorState => ({
  ...state,
  fields: state.fields.map((field) =>
    field.key === key && !lockedHere(field.kind) ? { ...field, ...changes } : field,
  ),
});

export function removeEditorField(state: ChecklistEditorState, key: string): ChecklistEditorState {
  const field = state.fields.find((candidate) => candidate.key === key);
  if (!field || lockedHere(field.kind)) return state;
  return {
    ...state,
    fields: state.fields.filter((other) => other !== field),
    removedIds: field.id === null ? state.removedIds : [...state.removedIds, field.id],
  };
}

export function moveEditorField(state: ChecklistEditorState, key: string, offset: number): ChecklistEditorState {
  const from = state.fields.findIndex((field) => field.key === key);
  const to = from + offset;
  if (from < 0 || to < 0 || to >= state.fields.length) return state;
  const fields = [...state.fields];
  fields.splice(to, 0, ...fields.splice(from, 1));
  return { ...state, fields };
}

/** What the next save does to a question that is taken out now. */
export const fieldRemovalAction = ({ id, hasAnswers }: ChecklistEditorField): 'archive' | 'delete' =>
  id !== null && hasAnswers ? 'archive' : 'delete';

export function addOption(options: readonly string[], text: string): readonly string[] {
  const option = text.trim();
  return option && !options.includes(option) ? [...options, option] : options;
}

/** What somebody typed last counts, though they never said that it was finished. */
export const withTypedOptions = (state: ChecklistEditorState): ChecklistEditorState => ({
  ...state,
  fields: state.fields.map((field) => ({
    ...field,
    options: addOption(field.options, field.newOption),
    newOption: '',
  })),
});

export const editorDirty = (start: ChecklistEditorState, current: ChecklistEditorState): boolean =>
  JSON.stringify(start) !== JSON.stringify(current);
