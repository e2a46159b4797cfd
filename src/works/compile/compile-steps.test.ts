import { expect, it } from 'vitest';
import { workCapabilities } from '../../domain/works/capabilities';
import type { FieldChecklist, FieldWork } from '../../domain/works/field-work';
import { openPhoneWithCloud } from '../data/technician-fixture';
import { detailCards } from './cards/detail-cards';
import { allowedSteps, compileSteps } from './compile-steps';

const phone = openPhoneWithCloud();
await phone.pull();
const office = workCapabilities(['work.read', 'work.write']);
const technician = workCapabilities([
  'workSelf.read',
  'workSelf.status',
  'workSelf.hours',
  'workSelf.lines',
  'workSelf.report',
]);

it('goes only through what a work has, and what the technician may record', () => {
  const steps = (workId: string) => compileSteps(phone.onPhone(workId)).join(' ');
  expect(steps('int-spine')).toBe('assets services hours notes photos signature summary');
  expect(steps('int-montaggio')).toBe('services checklists hours notes photos signature summary');
  expect(steps('man-cantina')).toBe('checklists notes photos summary');
  const justStatus = workCapabilities(['workSelf.read', 'workSelf.status']);
  expect(allowedSteps(phone.onPhone('int-montaggio'), justStatus)).toEqual(['services', 'notes', 'summary']);
  // Who may add no service isn't asked for one.
  const bare = { ...phone.onPhone('int-montaggio'), lines: [] };
  expect(allowedSteps(bare, justStatus)).toEqual(['notes', 'summary']);
  expect(allowedSteps(bare, technician)[0]).toBe('services');
});

it('says what is still missing, and what leads there', () => {
  const work = phone.onPhone('int-spine');
  expect(detailCards(work, technician)).toMatchObject({ missing: ['Beni', 'Orari'], primary: 'compile' });
  const lite = { customerLite: true };
  expect(detailCards(work, technician, lite).missing).toEqual(['Beni', 'Orari']);
  const unsigned = { ...phone.onPhone('int-consegna'), segments: [{} as FieldWork['segments'][number]] };
  const [asset] = unsigned.expectedAssets;
  const answer = { value: 'yes', outOfRange: false };
  const delivered = {
    ...unsigned,
    expectedAssets: [{ ...asset!, scanned: true }],
    assetChecklists: [{ ...asset!, templateId: '', checklist: { fields: [{ fieldId: 'consegna-1', answer }] } }],
  };
  expect(detailCards(unsigned, technician).missing).toEqual(['Beni']);
  expect(detailCards(delivered, technician).missing).toEqual(['Firma (si compila dal web)']);
  const { missing } = detailCards(work, { ...technician, customerPromote: true }, lite);
  expect(missing).toEqual(['Dati fiscali del cliente', 'Beni', 'Orari']);

  const assetChecklists = work.expectedAssets.map(({ assetId, workProductId }) => ({
    assetId,
    workProductId,
    templateId: '',
    checklist: { fields: [{ fieldId: 'sanificazione-1', answer: { value: 'yes', outOfRange: false } }] },
  }));
  const segments = [{} as FieldWork['segments'][number]];
  const expectedAssets = work.expectedAssets.map((asset) => ({ ...asset, scanned: true }));
  const finished: FieldWork = { ...work, assetChecklists, expectedAssets, segments };
  expect(detailCards(finished, technician)).toMatchObject({ missing: [], primary: 'done' });
  expect(detailCards({ ...finished, status: 'done' }, technician).primary).toBeNull();
});

it('leads from the questions to the photos once only those are missing, and waits for nothing optional', () => {
  const work = phone.onPhone('int-montaggio');
  const [group] = work.checklists;
  const [attack, photo] = group!.checklist.fields;
  const answer = { value: 'x', outOfRange: false };
  const optional = { ...group!, checklist: { fields: [{ ...attack!, required: false }] } };
  const cardOf = (...fields: (typeof attack)[]) => {
    const checklists = [{ ...group!, checklist: { fields: fields.map((field) => field!) } }, optional];
    return detailCards({ ...work, checklists }, technician).cards.find(({ id }) => id === 'checklists');
  };
  expect(cardOf(attack, photo)).toMatchObject({ action: 'checklists', filled: false });
  expect(cardOf({ ...attack!, answer }, photo)).toMatchObject({ action: 'photos', filled: false });
  expect(cardOf({ ...attack!, answer }, { ...photo!, answer })).toMatchObject({ action: 'checklists', filled: true });
});

it.each([
  ['scheduled', technician, false, ['services', 'checklists', 'notes', 'hours', 'photos', 'signature']],
  ['done', technician, true, ['services', 'notes', 'hours', 'signature']],
  ['done', technician, false, ['services', 'checklists', 'notes', 'hours', 'photos', 'signature']],
  ['done', office, true, ['services', 'checklists', 'notes', 'hours', 'photos', 'signature']],
  ['canceled', technician, false, []],
] as const)('offers on a work that is %s only what the cloud takes (%#)', (status, caps, isAnswered, actions) => {
  const work = phone.onPhone('int-montaggio');
  const answered = (group: FieldChecklist) => ({
    ...group,
    checklist: {
      fields: group.checklist.fields.map((field) => ({ ...field, answer: { value: 'x', outOfRange: false } })),
    },
  });
  const checklists = isAnswered ? work.checklists.map(answered) : work.checklists;
  const { cards } = detailCards({ ...work, status, checklists }, caps);
  expect(cards.flatMap(({ action }) => action ?? [])).toEqual(actions);
});
