import { expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { withEdit } from '../edits';
import { recordAnswers, recordReading } from './asset-records';

it('asks about an asset for each of the services that look after it, so that the work can be closed', async () => {
  vi.spyOn(log, 'info').mockReturnValue();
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
