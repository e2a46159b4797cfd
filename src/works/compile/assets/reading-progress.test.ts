import { expect, it } from 'vitest';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { readingProgress, readingText } from './reading-progress';

const phone = openPhoneWithCloud();
await phone.pull();
const { gestures, onPhone } = phone;

const textFor = (workId: string, ...saved: string[]) =>
  readingText(readingProgress(onPhone(workId), new Set(saved)), saved.length > 0, 1, 3);

it('says that a signature is missing, and where it is given, instead of having the label read again', () => {
  const about = { workId: 'int-consegna', assetId: 'fri-003', workProductId: 'int-consegna-consegna' };
  gestures.recordScan({ ...about, kind: 'WORK', method: 'QR', fix: null });
  expect(textFor(about.workId)).toMatch('Inquadra il codice');
  gestures.answerAssetChecklist({ ...about, answers: [{ fieldId: 'consegna-1', value: 'yes' }] });
  expect(readingProgress(onPhone(about.workId), new Set())).toMatchObject({ done: 0, expected: 1, left: [] });
  expect(textFor(about.workId)).toBe('Letti tutti i beni. Manca la firma per FRI-003: si compila dal web.');
});

it('lets an asset be read again as long as its questions were never looked at', () => {
  const workId = 'int-spine';
  const read = (assetId: string) => gestures.recordScan({ workId, assetId, kind: 'WORK', method: 'QR', fix: null });
  const work = onPhone(workId);
  const optional = work.checklists.map((group) => ({
    ...group,
    checklist: { fields: group.checklist.fields.map((field) => ({ ...field, required: false })) },
  }));
  for (const { assetId } of work.expectedAssets) read(assetId);
  const through = (...saved: string[]) => [
    ...readingProgress({ ...onPhone(workId), checklists: optional }, new Set(saved)).through,
  ];
  expect(through()).toEqual(['fri-001']);
  expect(through('spi-003')).toEqual(['spi-003', 'fri-001']);
});
