import { expect, it } from 'vitest';
import type { ChecklistAnswerField } from '../../../../../domain/works/checklists/answers/checklist-draft';
import { draftAfterRead } from './draft-after-read';

const question = (fieldId: string, answer: string | null): ChecklistAnswerField => ({
  fieldId,
  kind: 'TEXT',
  label: fieldId,
  required: false,
  options: [],
  min: null,
  max: null,
  unit: null,
  answer: answer === null ? null : { value: answer, outOfRange: false },
});

it('keeps what is typed on while the answers before it are saved, and nothing else', () => {
  const fields = [question('olio', 'pieno'), question('gomme', 'dall’ufficio'), question('luci', null)];
  const sent = { olio: 'pieno ', gomme: '', luci: '' };
  const draft = { ...sent, luci: 'una è rotta' };
  expect(draftAfterRead({ fields, draft, sent })).toEqual({
    olio: 'pieno',
    gomme: 'dall’ufficio',
    luci: 'una è rotta',
  });
  expect(draftAfterRead({ fields, draft, sent: null })).toEqual({ olio: 'pieno', gomme: 'dall’ufficio', luci: '' });
});
