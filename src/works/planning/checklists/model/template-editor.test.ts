import { expect, it } from 'vitest';
import type { ChecklistFieldDef, ChecklistTemplate } from '../../../../api/operations/works/checklists';
import type { ChecklistFieldKind } from '../../../../api/schema-enums';
import {
  addEditorField,
  addOption,
  editorDirty,
  editorStateFromTemplate,
  EMPTY_EDITOR,
  moveEditorField,
  patchEditorField,
  removeEditorField,
  withTypedOptions,
  type ChecklistEditorField,
} from './editor-state';
import { buildReplaceInput, NEW_TEMPLATE } from './replace-input';
import { validateEditor } from './validate-editor';

const field = (
  id: string,
  kind: ChecklistFieldKind = 'TEXT',
  rest: Partial<ChecklistFieldDef> = {},
): ChecklistFieldDef => ({
  id,
  kind,
  label: id,
  required: false,
  options: [],
  min: null,
  max: null,
  unit: null,
  hasAnswers: false,
  ...rest,
});

const CLOSING: ChecklistTemplate = {
  id: 'chiusura',
  name: 'Chiusura',
  archivedAt: null,
  updatedAt: '2026-03-07T10:00:00.000Z',
  fields: [field('gas', 'CHOICE', { options: ['Spento', 'Acceso'] }), field('foto', 'PHOTO'), field('nota')],
};
const START = editorStateFromTemplate(CLOSING);
const ids = ({ fields }: { fields: readonly { id?: string | null }[] }) => fields.map(({ id }) => id);

it.each<[what: string, kind: 'TEXT' | 'CHOICE' | 'NUMBER', changes: Partial<ChecklistEditorField>, problems: string[]]>(
  [
    ['a question of blanks', 'TEXT', { label: '  ' }, ['label_missing']],
    ['the same option twice', 'CHOICE', { options: ['Sì', ' Sì '] }, ['options_missing']],
    ['only blank options', 'CHOICE', { options: [' '] }, ['options_missing']],
    ['equal bounds', 'NUMBER', { min: '1,5', max: '1.50' }, []],
    ['a low above the high', 'NUMBER', { min: '2', max: '1,999' }, ['range_inverted']],
    ['thousands with a point', 'NUMBER', { min: '2', max: '1.999' }, []],
    ['only a high', 'NUMBER', { max: '2' }, []],
    ['no question and a bad bound', 'NUMBER', { label: '', min: '1.2345' }, ['label_missing', 'range_invalid']],
  ],
)('judges %s', (_what, kind, changes, problems) => {
  const state = patchEditorField(addEditorField(START, kind, '-1'), '-1', { label: 'Nuova', ...changes });
  expect(validateEditor(state)).toEqual(problems.map((problem) => ({ kind: problem, fieldKey: '-1' })));
});

it('sends a new template as it was typed, without blanks around it', () => {
  const typed = patchEditorField(addEditorField({ ...EMPTY_EDITOR, name: ' Cella ' }, 'NUMBER', '-1'), '-1', {
    label: 'Gradi ',
    min: ' 3,50 ',
    max: '300.000',
    unit: ' ',
  });
  const gradi = {
    kind: 'NUMBER',
    label: 'Gradi',
    required: false,
    options: null,
    min: '3.50',
    max: '300000',
    unit: null,
  };
  expect(buildReplaceInput(typed, NEW_TEMPLATE, EMPTY_EDITOR)).toEqual({ name: 'Cella', fields: [gradi] });
});

it('leaves a stored limit as it is that nobody has touched', () => {
  const stored = { ...CLOSING, fields: [field('gradi', 'NUMBER', { min: '1.500', max: '2.000' })] };
  const start = editorStateFromTemplate(stored);
  expect(start.fields[0]).toMatchObject({ min: '1,5', max: '2' });
  const mine = patchEditorField(start, 'gradi', { max: '2.500' });
  expect(buildReplaceInput(mine, stored, start).fields[0]).toMatchObject({ min: '1.500', max: '2500' });
});

it('counts as changed only while something is', () => {
  const more = addEditorField(START, 'TEXT', '-1');
  expect(editorDirty(START, more)).toBe(true);
  expect(editorDirty(START, removeEditorField(more, '-1'))).toBe(false);
  expect(editorDirty(START, moveEditorField(START, 'gas', -1))).toBe(false);
  expect(ids(moveEditorField(START, 'gas', 1))).toEqual(['foto', 'gas', 'nota']);
  expect(addOption(['Sì', 'No'], ' Sì ')).toEqual(['Sì', 'No']);
});

it('saves an option that was typed, though nobody has added it', () => {
  const typed = patchEditorField(START, 'gas', { newOption: ' Guasto ' });
  expect(editorDirty(START, typed)).toBe(true);
  expect(buildReplaceInput(withTypedOptions(typed), CLOSING, START).fields[0]).toMatchObject({
    options: ['Spento', 'Acceso', 'Guasto'],
  });
  expect(buildReplaceInput(withTypedOptions(START), CLOSING, START).fields[0]).toMatchObject({
    options: ['Spento', 'Acceso'],
  });
});

it('keeps what others changed on the web since the editor was opened', () => {
  const now: ChecklistTemplate = {
    ...CLOSING,
    name: 'Chiusura sera',
    fields: [
      field('gas', 'CHOICE', { options: ['Spento', 'Acceso', 'Guasto'] }),
      field('foto', 'PHOTO', { required: true }),
      field('luci', 'YES_NO'),
    ],
  };
  const mine = patchEditorField(removeEditorField(START, 'nota'), 'gas', { required: true });
  expect(buildReplaceInput({ ...START, name: 'Chiusura cucina' }, now, START)).toMatchObject({
    id: 'chiusura',
    name: 'Chiusura cucina',
    fields: [{ id: 'gas', options: ['Spento', 'Acceso', 'Guasto'] }, { id: 'foto', required: true }, { id: 'luci' }],
  });
  expect(buildReplaceInput(mine, { ...now, fields: [...now.fields, field('nota')] }, START)).toMatchObject({
    name: 'Chiusura sera',
    fields: [
      { id: 'gas', required: true, options: ['Spento', 'Acceso', 'Guasto'] },
      { id: 'foto', required: true },
      { id: 'luci' },
    ],
  });
});

it('asks a question once, though the answer to its first save was lost', () => {
  const mine = patchEditorField(addEditorField(START, 'TEXT', '-1'), '-1', { label: 'Chiavi' });
  const now = { ...CLOSING, fields: [...CLOSING.fields, field('c7', 'TEXT', { label: 'Chiavi' })] };
  expect(ids(buildReplaceInput(mine, now, START))).toEqual(['gas', 'foto', 'nota', 'c7']);
});

it('saves a question anew that somebody deleted while it was being edited', () => {
  const mine = patchEditorField(START, 'nota', { label: 'Note della sera' });
  const now = { ...CLOSING, fields: CLOSING.fields.slice(0, 2) };
  expect(buildReplaceInput(mine, now, START).fields.at(-1)).not.toHaveProperty('id');
});
