import { expect, it } from 'vitest';
import type { FieldChecklist } from '../../../domain/works/field-work';
import { answerValueOf, changedAnswers, draftOfAnswer, placeOf, questionsOf } from './answer-drafts';

const anyNumber = { min: null, max: null };
const number = { kind: 'NUMBER', ...anyNumber } as const;

it.each([
  ['NUMBER', '12.50', '12,5', '12.5'],
  ['NUMBER', 'molti', '', null],
  ['MULTI_CHOICE', ['Filtri', 3], ['Filtri'], ['Filtri']],
  ['MULTI_CHOICE', 'Filtri', [], null],
  ['TEXT', ' a posto ', ' a posto ', ' a posto '],
  ['TEXT', '  ', '  ', null],
  ['YES_NO', ['yes'], '', null],
] as const)('edits a stored %s %j as %j, which stands for %j', (kind, value, draft, answer) => {
  expect(draftOfAnswer({ kind, answer: { value, outOfRange: false } })).toEqual(draft);
  expect(answerValueOf({ kind, ...anyNumber }, draft)).toEqual(answer);
});

it('takes a number as people write it, and nothing else', () => {
  const values = ['12,50', '-3', '1,2345', '1234567890', '1.000,5', 'tre', '1.250'].map((typed) =>
    answerValueOf(number, typed),
  );
  expect(values).toEqual(['12.50', '-3', null, null, '1000.5', null, null]);
});

it('takes no answer back for a number that can’t be read', () => {
  const fields = ['a', 'b', 'c'].map((fieldId) => ({ fieldId, ...number }));
  const edits = { a: { from: '12,5', to: '12,5555' }, b: { from: '3', to: '' }, c: { from: '', to: '1.250' } };
  expect(changedAnswers(fields, edits)).toEqual({ b: null });
});

it('stays at its question while others come and go', () => {
  const asked = (...fieldIds: string[]) => fieldIds.map((fieldId) => ({ field: { fieldId } }) as never);
  expect(placeOf(asked('new', 'a', 'b'), { place: 1, fieldId: 'b' })).toBe(2);
  expect(placeOf(asked('a', 'c'), { place: 1, fieldId: 'b' })).toBe(1);
  // Two services may ask the same.
  expect(placeOf(asked('a', 'b', 'a', 'b'), { place: 2, fieldId: 'a' })).toBe(2);
});

it('counts the services with pictures alone, but asks nothing about them', () => {
  const group = (name: string, ...kinds: string[]) =>
    ({ name, checklist: { fields: kinds.map((kind) => ({ kind })) } }) as unknown as FieldChecklist;
  const groups = [group('Foto', 'PHOTO'), group('Furgone', 'TEXT', 'SIGNATURE', 'NUMBER')];
  expect(questionsOf(groups).map(({ place }) => place)).toEqual([
    'Furgone · domanda 1 di 2 · servizio 2 di 2',
    'Furgone · domanda 2 di 2 · servizio 2 di 2',
  ]);
  expect(questionsOf([group('Foto', 'PHOTO')])).toEqual([]);
});
