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

const FIELDS = { olio: '', gomme: '', luci: '' };

it.each([
  ['a colleague’s answer comes in', null, { olio: 'pieno' }, { luci: 'rotta' }, { olio: 'pieno', luci: 'rotta' }],
  ['a colleague answers the same question', null, { luci: 'buone' }, { luci: 'rotta' }, { luci: 'rotta' }],
  [
    'a colleague’s answer overtakes what was sent',
    { luci: 'rotta' },
    { olio: 'x' },
    { luci: 'rotta' },
    { luci: 'rotta', olio: 'x' },
  ],
  ['what was sent comes back', { luci: ' rotta' }, { luci: 'rotta' }, { luci: ' rotta' }, { luci: 'rotta' }],
  ['it comes back while somebody types on', { luci: 'ro' }, { luci: 'ro' }, { luci: 'rotta' }, { luci: 'rotta' }],
])('keeps what was typed and not saved when %s', (_when, sent, read, draft, expected) => {
  const fields = Object.entries({ ...FIELDS, ...read }).map(([id, answer]) => question(id, answer || null));
  const before = { fields, draft: { ...FIELDS, ...draft }, saved: FIELDS, sent: sent && { ...FIELDS, ...sent } };
  expect(draftAfterRead(before).draft).toEqual({ ...FIELDS, ...expected });
});
