import { expect, test } from 'vitest';
import { composeWorkReport, type ReportAnswer, type ReportField } from './work-report';

const answered = (...values: ReportAnswer['value'][]) => values.map((value) => ({ assetCode: null, value }));
const onAssets = (value: string, ...codes: string[]) => codes.map((assetCode) => ({ assetCode, value }));

const CLEAN = "{bene}: pulito all'interno.";

type Case = [string, Partial<ReportField> & Pick<ReportField, 'kind'>, report: string | null];

test.each<Case>([
  [
    'a phrase for the other answer only',
    { kind: 'yes_no', phrases: { yes: 'Fatto.' }, answers: answered('no') },
    'Esito?: No',
  ],
  ['an answer taken back', { kind: 'yes_no', answers: answered(null) }, null],
  [
    'one phrase for three assets',
    { kind: 'yes_no', phrases: { yes: CLEAN }, answers: onAssets('yes', 'WC-1', 'WC-2', 'WC-$&', 'WC-2') },
    "WC-1, WC-2, WC-$&: pulito all'interno.",
  ],
  [
    'a phrase that doesn’t name the assets',
    {
      kind: 'yes_no',
      phrases: { yes: 'Pulito.', no: 'Sporco.' },
      answers: [...onAssets('yes', 'WC-1'), ...onAssets('no', 'WC-2'), ...onAssets('yes', 'WC-3')],
    },
    'Pulito. (2 beni)\nSporco.',
  ],
  [
    'an asset’s phrase about the whole work',
    { kind: 'yes_no', phrases: { yes: CLEAN }, answers: answered('yes') },
    ": pulito all'interno.",
  ],
  [
    'a number in a phrase',
    { kind: 'number', phrases: { number: 'Caricati {numero} litri.' }, answers: answered('2.5') },
    'Caricati 2,5 litri.',
  ],
  ['a number with its unit', { kind: 'number', unit: ' kg ', answers: answered('2.5') }, 'Esito?: 2,5 kg'],
  ['a choice', { kind: 'choice', phrases: { Pieno: ' ' }, answers: answered('Pieno') }, 'Esito?: Pieno'],
  [
    'several choices, one of them with a phrase',
    { kind: 'multi_choice', phrases: { b: 'Cambiata la porta.' }, answers: answered(['a', 'b', 'constructor']) },
    'Cambiata la porta.\nEsito?: a, constructor',
  ],
  ['free text', { kind: 'text', answers: answered(' tutto bene ', ' ') }, 'Esito?: tutto bene'],
  ['a photo', { kind: 'photo', answers: answered('foto-1') }, null],
])('the report tells of %s', (_, field, report) => {
  expect(composeWorkReport([{ label: ' Esito? ', unit: null, phrases: {}, answers: [], ...field }], [])).toBe(report);
});

test('the notes that are meant for it close the report', () => {
  const field: ReportField = { label: 'Esito', kind: 'text', unit: null, phrases: {}, answers: answered('buono') };
  const notes = [
    { body: ' Tornare a maggio. ', inReport: true },
    { body: 'Cliente difficile', inReport: false },
    { body: ' ', inReport: true },
  ];
  expect(composeWorkReport([field, field], notes)).toBe('Esito: buono\nEsito: buono\nTornare a maggio.');
  expect(composeWorkReport([], notes.slice(1))).toBeNull();
});
