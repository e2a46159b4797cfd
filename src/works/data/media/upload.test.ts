import { beforeEach, expect, it, vi } from 'vitest';
import type { Fault } from '../../../../dev/cloud/faults';
import { log } from '../../../platform/log';
import { sendMediaUploads } from '../../../sync/send/send-passes';
import { readFieldMedia } from '../store/field-media';
import { openPhoneWithCloud } from '../technician-fixture';
import type { PhoneWithCloud } from '../technician-fixture';
import { mediaPlaceholder } from './placeholder';

const workId = 'int-montaggio';

let phone: PhoneWithCloud;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  await phone.pull();
});

const FORM = 'Upload';
const ADDRESS = 'PosFieldUploadUrl';

it.each<[string, Fault, string, 'unanswered' | 'retried']>([
  ['the line breaks', { kind: 'cut' }, FORM, 'unanswered'],
  ['the answer is lost', { kind: 'lost' }, FORM, 'unanswered'],
  ['the store has no time', { kind: 'status', status: 503 }, FORM, 'unanswered'],
  ['the store refuses', { kind: 'status', status: 403 }, FORM, 'retried'],
  ['the cloud stumbles', { kind: 'refused', code: 'INTERNAL_SERVER_ERROR' }, ADDRESS, 'unanswered'],
  ['the cloud refuses', { kind: 'refused', code: 'BAD_REQUEST' }, ADDRESS, 'retried'],
])('brings a photo up at the next try when %s', async (_name, fault, where, outcome) => {
  const { db, sender } = phone;
  const mediaId = await phone.shoot(workId);
  phone.faults.next(fault, where);
  expect(await sendMediaUploads(sender, db)).toMatchObject({ [outcome]: 1 });
  expect(await sendMediaUploads(sender, db)).toMatchObject({ sent: 1 });
  const { key } = readFieldMedia(db, mediaId)!;
  expect(phone.cloud.state.files.get(key)?.content).toEqual(new TextEncoder().encode('foto'));
});

it('gives a large photo the time that a slow line takes', async () => {
  const { db, gestures, sender } = phone;
  await phone.shoot(workId);
  const { localUri } = readFieldMedia(db, await phone.shoot(workId))!;
  const photo = { contentType: 'image/webp', assetType: 'CHECKLIST_PHOTO', size: 5_000_000 } as const;
  const mediaId = gestures.attachMedia({ workId, localUri, ...photo });
  await sendMediaUploads(sender, db);
  expect(phone.posts.map(({ timeoutMs }) => timeoutMs)).toEqual([60_000, 60_000, 312_500]);
  expect(phone.posts.at(-1)?.file.name).toBe(`${mediaId}.webp`);
});

it('keeps a file for as long as somebody may need it', async () => {
  const { db, gestures } = phone;
  const mediaId = await phone.shoot(workId);
  const { localUri } = readFieldMedia(db, mediaId)!;
  const answers = [{ fieldId: 'montaggio-2', value: [mediaPlaceholder(mediaId)] }];
  gestures.answerChecklist({ workId, answers });
  await sendMediaUploads(phone.sender, db);
  expect(await phone.files.exists(localUri)).toBe(true);
  await phone.sendAllThereIs();
  await vi.waitFor(() => expect(readFieldMedia(db, mediaId)?.localUri).toBe(''));
  expect(await phone.files.exists(localUri)).toBe(false);

  gestures.answerChecklist({ workId, answers });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
});

it('adds a photo to those that a colleague has taken since the work was last read', async () => {
  const take = async (content: string) => {
    const value = [mediaPlaceholder(await phone.shoot(workId, content))];
    phone.gestures.answerChecklist({ workId, answers: [{ fieldId: 'montaggio-2', value }] });
    await phone.sendAllThereIs();
  };
  await take('sua');
  await take('mia');
  const { checklistAnswers, files } = phone.cloud.state;
  const photos = [...checklistAnswers].flatMap(({ value }) => value).map((key) => files.get(key)!.content!);
  expect(photos.map((content) => new TextDecoder().decode(content))).toEqual(['sua', 'mia']);
});
