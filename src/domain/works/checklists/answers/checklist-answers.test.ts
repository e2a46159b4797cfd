import { expect, it } from 'vitest';
import { answerNumberText, compareDecimals, parseDecimalInput } from '../decimals';
import { checklistAccess } from './checklist-access';
import {
  checklistDirty,
  draftFromChecklist,
  toggleOption,
  type ChecklistAnswerField,
  type ChecklistDraft,
} from './checklist-draft';
import { missingRequired, missingText, prepareChecklistSave } from './checklist-save';
import { numberDraftState, outOfRangeText } from './number-answer';

it.each<[typed: string, decimal: string | null, shown: string]>([
  ['12,5', '12.5', '12,5'],
  [' 12.500 ', '12.500', '12,5'],
  ['-0,25', '-0.25', '-0,25'],
  ['3.000', '3.000', '3'],
  ['100', '100', '100'],
  ['007', '007', '007'],
  ...['', ',5', '5,', '+5', '1 000', '1,5,0', '1.234,5', '1234567890', '0,1234', '1e3'].map(
    (typed): [string, null, string] => [typed, null, ''],
  ),
])('reads the number "%s"', (typed, decimal, shown) => {
  expect(parseDecimalInput(typed)).toBe(decimal);
  expect(answerNumberText(decimal)).toBe(shown);
});

it('compares numbers exactly', () => {
  expect(compareDecimals('999999999.999', '999999999.998')).toBe(1);
  expect(compareDecimals('1.5', '1.500')).toBe(0);
  expect(compareDecimals('-0.5', '0.25')).toBe(-1);
});

it.each<[typed: string, bounds: [string | null, string | null], kind: string]>([
  ['9,999', ['10', '20'], 'out_of_range'],
  ['20,000', ['10', '20'], 'in_range'],
  ['2,501', [null, '2.50'], 'out_of_range'],
  ['gelo', [null, null], 'invalid'],
  [' ', ['10', null], 'empty'],
])('finds "%s" between %j %s', (typed, [min, max], kind) => {
  expect(numberDraftState({ min, max }, typed).kind).toBe(kind);
});

it('says what was expected', () => {
  expect(outOfRangeText('10', '20', '°C')).toBe('Fuori intervallo: atteso da 10 a 20 °C');
  expect(outOfRangeText(null, '2.50', '')).toBe('Fuori intervallo: atteso al massimo 2,50');
  expect(outOfRangeText('-18', null, null)).toBe('Fuori intervallo: atteso almeno -18');
});

const question = (
  fieldId: string,
  kind: ChecklistAnswerField['kind'],
  value: unknown = null,
  rest: Partial<ChecklistAnswerField> = {},
): ChecklistAnswerField => ({
  fieldId,
  kind,
  label: fieldId,
  required: false,
  options: [],
  min: null,
  max: null,
  unit: null,
  answer: value === null ? null : { value, outOfRange: false },
  ...rest,
});

const CELLAR = [
  question('celsius', 'NUMBER', '1.50'),
  question('nota', 'TEXT', 'Tutto bene'),
  question('odori', 'MULTI_CHOICE', ['vecchio', 'A'], { options: ['A', 'B', 'C'] }),
  question('foto', 'PHOTO', null, { required: true }),
];

function save(changes: ChecklistDraft, complete = false) {
  const saved = draftFromChecklist(CELLAR);
  return prepareChecklistSave({ fields: CELLAR, draft: { ...saved, ...changes }, saved, complete });
}

it('sends only what was changed, as the cloud writes it', () => {
  expect(save({ celsius: '1,5', foto: ['a'] })).toEqual({ ok: true, answers: [] });
  expect(save({ celsius: '1,50', nota: '  ', odori: ['A', 'C'] })).toEqual({
    ok: true,
    answers: [
      { fieldId: 'celsius', value: '1.50' },
      { fieldId: 'nota', value: null },
      { fieldId: 'odori', value: ['A', 'C'] },
    ],
  });
});

it('refuses a number that is none on every save, and a missing answer only on the last', () => {
  expect(save({ celsius: 'gelo' })).toMatchObject({ problem: 'invalid_number', fieldIds: ['celsius'] });
  expect(save({}, true)).toMatchObject({ problem: 'missing', missing: [{ fieldId: 'foto', fromWeb: true }] });
  expect(missingText(missingRequired(CELLAR, {}))).toBe(
    'Rispondi prima ai campi obbligatori: foto (si compila dal web).',
  );
});

it('asks before leaving only for what can be changed here', () => {
  const saved = draftFromChecklist(CELLAR);
  expect(checklistDirty(CELLAR, { ...saved, foto: ['a'] }, saved)).toBe(false);
  expect(checklistDirty(CELLAR, { ...saved, nota: 'Tutto bene ' }, saved)).toBe(true);
});

it('keeps the options in the template’s order, and drops one that it no longer has', () => {
  expect(toggleOption(['A', 'B', 'C'], ['C', 'vecchio'], 'A')).toEqual(['A', 'C']);
  expect(toggleOption(['A', 'B', 'C'], ['A', 'C'], 'A')).toEqual(['C']);
});

it.each<[who: string, request: Parameters<typeof checklistAccess>[0], editable: boolean, notice: boolean]>([
  ['technician at work', { status: 'in_progress', canAnswer: true, office: false }, true, false],
  ['technician, once done', { status: 'done', canAnswer: true, office: false }, false, true],
  ['office, once done', { status: 'done', canAnswer: true, office: true }, true, false],
  ['office, once canceled', { status: 'canceled', canAnswer: true, office: true }, false, false],
  ['reader, once done', { status: 'done', canAnswer: false, office: false }, false, false],
])('lets a %s answer or not', (_who, request, editable, closedNotice) => {
  expect(checklistAccess(request)).toEqual({ editable, closedNotice });
});
