import { expect, it } from 'vitest';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { type Edits, withEdit } from '../edits';
import { changedAnswers } from '../questions/answer-drafts';
import { editsOf, quantitiesProblem, writtenMeanwhile } from '../services/service-lines';
import { compileGestures, runCompileGestures, type StepInput } from './compile-gestures';

const phone = openPhoneWithCloud();
await phone.pull();
const { gestures } = phone;
const confirm = (workId: string, input: StepInput) =>
  runCompileGestures(gestures, workId, compileGestures(phone.onPhone(workId), input));

it.each([
  ['2', [{ quantity: '2', replacesLineId: 'int-montaggio-filtro', productId: 'filtro' }]],
  [' 2,5 ', [{ quantity: '2.5' }]],
  ['1,0', []],
  ['0', []],
  ['molti', []],
])('takes the typed quantity "%s" for %j', (typed, expected) => {
  const input = { step: 'services', quantities: { 'int-montaggio-filtro': typed, 'int-di-altri': '3' } } as const;
  expect(compileGestures(phone.onPhone('int-montaggio'), input)).toMatchObject(expected);
});

it.each([
  ['1,5', '«Filtro dell’acqua»: in questa unità la quantità è un numero intero.'],
  ['0,000', '«Filtro dell’acqua»: scrivi una quantità maggiore di zero.'],
  ['1.000,5', '«Filtro dell’acqua»: in questa unità la quantità è un numero intero.'],
  ['007', null],
])('judges a quantity of "%s" before anything is queued', (typed, problem) => {
  const { lines } = phone.onPhone('int-montaggio');
  const found = quantitiesProblem(lines, withEdit({}, 'int-montaggio-filtro', '1', typed));
  expect(found).toEqual(problem && { text: problem, part: 'int-montaggio-filtro' });
});

it('keeps a quantity that was typed while the office put another line in the place of the old one', () => {
  const opened = phone.onPhone('int-montaggio').lines;
  const filter = opened.find(({ productId }) => productId === 'filtro')!;
  const theirs = { ...filter, id: 'theirs', quantity: '3' };
  const typed = withEdit({}, filter.id, '1', '9');
  const edits = editsOf(typed, opened, [...opened.filter((line) => line !== filter), theirs]);
  expect(edits).toEqual({ theirs: { from: '1', to: '9' } });
  expect(writtenMeanwhile(edits, theirs)).toMatch('ha scritto 3');
  expect(writtenMeanwhile(typed, filter)).toBeNull();
});

it('leaves alone the answers that others have given meanwhile', () => {
  const work = phone.onPhone('int-montaggio');
  const { fields } = work.checklists[0]!.checklist;
  const [attack, photo] = fields;
  // The office answers while the technician's page is open.
  gestures.answerChecklist({ workId: work.id, answers: [{ fieldId: photo!.fieldId, value: ['chiave'] }] });

  let edits: Edits<string> = withEdit({}, attack!.fieldId, '', 'Rubinetto');
  confirm(work.id, { step: 'checklists', answers: changedAnswers(fields, edits) });
  const answers = () => phone.onPhone(work.id).checklists[0]!.checklist.fields.map(({ answer }) => answer?.value);
  expect(answers()).toEqual(['Rubinetto', ['chiave']]);

  edits = withEdit(withEdit({}, attack!.fieldId, 'Rubinetto', ''), attack!.fieldId, '', 'Rubinetto');
  expect(edits).toEqual({});
  confirm(work.id, { step: 'checklists', answers: changedAnswers(fields, withEdit({}, attack!.fieldId, 'x', ' ')) });
  expect(answers()).toEqual([undefined, ['chiave']]);
});
