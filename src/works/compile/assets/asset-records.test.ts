import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { tillNow } from '../../../store/till-time';
import { dueAtMs } from '../../../sync/engine/turns';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { queuedInLane } from '../../../sync/outbox/queue/outbox-queries';
import { assetStates } from '../../data/assets/done-assets';
import type { ScanFix } from '../../data/gestures/assets';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { withEdit } from '../edits';
import { recordAnswers, recordReading } from './asset-records';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

it('asks about an asset for each of the services that look after it, so that the work can be closed', async () => {
  const phone = openPhoneWithCloud();
  const { state } = phone.cloud;
  const [question] = state.checklistTemplates.get('montaggio')!.fields;
  const loading = { ...state.checklistTemplates.get('montaggio')!, id: 'carico', fields: [{ ...question!, id: 'c' }] };
  state.checklistTemplates.put(loading);
  state.workServices.put({ ...state.workServices.get('trasporto')!, checklistTemplateId: 'carico', perAsset: true });
  const work = state.works.get('int-spine')!;
  const [tap] = work.assets;
  state.works.put({ ...work, assets: [tap!, { ...tap!, serviceId: 'trasporto' }] });
  await phone.pull();

  const { assetId } = tap!;
  const onPhone = () => phone.onPhone(work.id);
  recordReading(phone.gestures, onPhone(), { assetId, method: 'QR', fix: null });
  const edits = withEdit(withEdit({}, 'sanificazione-1', '', 'yes'), 'c', '', 'Rubinetto');
  recordAnswers(phone.gestures, onPhone(), { assetId, isExpected: true }, edits);
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
  expect((await phone.inCloud(work.id)).assetProgress).toMatchObject({ expected: 2, done: 2 });
});

it('puts an asset that nobody expected on the work only once its page is saved', async () => {
  const phone = openPhoneWithCloud();
  await phone.pull();
  const work = phone.onPhone('int-spine');
  recordAnswers(phone.gestures, work, { assetId: 'caf-001', isExpected: false }, {});
  await phone.sendAllThereIs();
  await phone.pull();
  expect(assetStates(phone.onPhone(work.id)).get('caf-001')).toBe('done');
});

it('stores a scan at once, and lets it wait a moment for the position', async () => {
  const phone = openPhoneWithCloud();
  await phone.pull();
  const { promise, resolve } = Promise.withResolvers<ScanFix | null>();
  const work = phone.onPhone('int-spine');
  recordReading(phone.gestures, work, { assetId: 'fri-001', method: 'QR', fix: promise });
  expect(assetStates(phone.onPhone(work.id)).get('fri-001')).toBe('done');
  const scan = () => queuedInLane(phone.db, workLaneOf(work.id))[0]!;
  const waitMs = () => dueAtMs(scan()) - tillNow(phone.db);
  expect(waitMs()).toBeGreaterThan(3000);
  expect(waitMs()).toBeLessThanOrEqual(4000);

  resolve({ latitude: 44.4, longitude: 8.9, accuracyM: 12, mocked: null, at: '2026-03-06T08:00:00.000Z' });
  await vi.waitFor(() => expect(waitMs()).toBeLessThan(0));
  expect(JSON.parse(scan().variables).input).toMatchObject({ assetId: 'fri-001', latitude: 44.4, accuracyM: 12 });
});
