import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Fault } from '../../../../dev/cloud/faults';
import {
  PosFieldAnswerWorkAssetChecklistDocument,
  PosFieldAnswerWorkChecklistDocument,
} from '../../../api/operations/works/field-works';
import { log } from '../../../platform/log';
import { flag } from '../../../sync/outbox/queue/command-moves';
import { SEND_INTERRUPTED_RULE } from '../../../sync/outbox/queue/command-state';
import { nextSendable } from '../../../sync/outbox/queue/next-sendable';
import { sendMediaUploads } from '../../../sync/send/send-passes';
import type { FieldReply } from '../gestures/copy/checklists';
import { readFieldMedia } from '../store/field-media';
import { readFieldWork } from '../store/field-works';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { openPhoneWithCloud, type PhoneWithCloud } from '../technician-fixture';
import { photosOn } from './photos-on-work';
import { mediaPlaceholder } from './placeholder';
import { unseenPhotos } from './unseen-photos';

const workId = 'int-montaggio';

let phone: PhoneWithCloud;
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  await phone.pull();
});

afterEach(() => void vi.useRealTimers());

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

it('keeps a file until the cloud has shown its photo', async () => {
  const { db, gestures } = phone;
  const mediaId = await phone.shoot(workId);
  const { localUri } = readFieldMedia(db, mediaId)!;
  const answers = [{ fieldId: 'montaggio-2', value: [mediaPlaceholder(mediaId)] }];
  gestures.answerChecklist({ workId, answers });
  await phone.sendAllThereIs();
  await phone.pull();
  expect(await phone.files.exists(localUri)).toBe(true);
  aMinutePasses();
  await phone.pull();
  expect(await phone.files.exists(localUri)).toBe(false);

  gestures.answerChecklist({ workId, answers });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
});

// The house's clock runs on while the test's stands still.
const aMinutePasses = () => vi.setSystemTime(Date.now() + 90_000);

const aboutTap = { workId: 'int-spine', assetId: 'spi-003', workProductId: 'int-spine-sanificazione' };

describe.each([
  [
    'the same work',
    {
      fieldId: 'montaggio-2',
      answer: ({ gestures }: PhoneWithCloud, answers: FieldReply[]) => gestures.answerChecklist({ workId, answers }),
      document: PosFieldAnswerWorkChecklistDocument,
    },
  ],
  [
    'the same asset',
    {
      fieldId: 'sanificazione-3',
      answer: ({ gestures }: PhoneWithCloud, answers: FieldReply[]) =>
        gestures.answerAssetChecklist({ ...aboutTap, answers }),
      document: PosFieldAnswerWorkAssetChecklistDocument,
    },
  ],
])('two technicians who photograph %s', (_what, { fieldId, answer, document }) => {
  const place = fieldId === 'montaggio-2' ? workId : aboutTap.workId;
  let phones: PhoneWithCloud[];
  const inCloud = () => {
    const { checklistAnswers, files } = phone.cloud.state;
    const keys = [...checklistAnswers].filter((given) => given.fieldId === fieldId).flatMap(({ value }) => value);
    return keys.map((key) => new TextDecoder().decode(files.get(key)!.content!)).toSorted();
  };
  const photograph = async (each: PhoneWithCloud, content = each.active.userId) =>
    answer(each, [{ fieldId, value: [mediaPlaceholder(await each.shoot(place, content))] }]);

  /** Anna's answer is taken between the moment in which Bruno's phone reads the list and the one in which it writes. */
  async function photographAtOnce(): Promise<void> {
    for (const each of phones) await photograph(each);
    const { execute } = phone.sender;
    vi.spyOn(phone.sender, 'execute').mockImplementation(async (asked, ...given) => {
      if (asked === (document as unknown)) await phones[1]!.sendAllThereIs();
      return execute(asked, ...given);
    });
    await phone.sendAllThereIs();
    expect(inCloud()).toEqual(['bruno']);
  }

  beforeEach(async () => {
    const { works } = phone.cloud.state;
    works.put({ ...works.get(place)!, assignedStaffIds: ['dip-anna', 'dip-bruno'] });
    phones = [phone, openPhoneWithCloud('anna', phone.cloud)];
    for (const each of phones) await each.pull();
  });

  it('puts back the photo over which the other has written', async () => {
    await photographAtOnce();
    aMinutePasses();
    for (const each of phones) {
      await each.pull();
      await each.sendAllThereIs();
    }
    expect(inCloud()).toEqual(['anna', 'bruno']);
    aMinutePasses();
    for (const each of phones) await each.pull();
    expect(phones.map(({ db }) => unseenPhotos(db))).toEqual([[], []]);
  });

  it('does so although its technician has taken another one since', async () => {
    await photographAtOnce();
    const anna = phones[1]!;
    await photograph(anna, 'anna, di nuovo');
    await anna.sendAllThereIs();
    aMinutePasses();
    await anna.pull();
    await anna.sendAllThereIs();
    // Of an asset it takes the place of the one before.
    expect(inCloud()).toEqual([...(place === workId ? ['anna'] : []), 'anna, di nuovo', 'bruno']);
  });

  it('goes on showing it until then', async () => {
    await photographAtOnce();
    const anna = phones[1]!;
    await anna.pull();
    const about = { assetId: place === workId ? null : aboutTap.assetId, fieldId };
    expect(photosOn(readFieldWork(anna.db, place)!)(about)).toHaveLength(2);
  });

  it('takes no photo for lost because the clock has jumped since the phone last read the work', async () => {
    await photograph(phone);
    await phone.sendAllThereIs();
    phone.db.run(`UPDATE field_work SET asked_at = '2027-01-01T00:00:00.000Z'`);
    expect(unseenPhotos(phone.db).map(({ isLost }) => isLost)).toEqual([false]);
  });

  it('shows each photo once, although the office has corrected the service meanwhile', async () => {
    await photographAtOnce();
    const { workLines } = phone.cloud.state;
    for (const line of workLines.where('workId', place)) {
      workLines.delete(line.id);
      workLines.put({ ...line, id: `${line.id}-2` });
    }
    aMinutePasses();
    const anna = phones[1]!;
    await anna.pull();
    const { assetChecklists, checklists } = readFieldWork(anna.db, place)!;
    const shown = [...checklists, ...assetChecklists].flatMap(({ checklist }) =>
      checklist.fields.filter((field) => field.fieldId === fieldId).flatMap(({ answer }) => answer?.value ?? []),
    );
    expect(shown).toHaveLength(2);
  });

  it('does so also when the phone reads the work while a colleague corrects the quantity of its service', async () => {
    await photographAtOnce();
    const anna = phones[1]!;
    const { workLines } = phone.cloud.state;
    const lines = workLines.where('workId', place);
    for (const { id } of lines) workLines.delete(id);
    aMinutePasses();
    await anna.pull();
    for (const line of lines) workLines.put(line);
    await anna.pull();
    await anna.sendAllThereIs();
    expect(inCloud()).toEqual(['anna', 'bruno']);
  });

  it('asks only once about a photo that came too late for a work that is done', async () => {
    await photographAtOnce();
    const { works } = phone.cloud.state;
    works.put({ ...works.get(place)!, status: 'done' });
    const anna = phones[1]!;
    const goOn = async () => {
      aMinutePasses();
      await anna.pull();
      await anna.sendAllThereIs();
      return workQueueIssues(anna.db);
    };
    const [issue, ...others] = await goOn();
    expect([issue?.rule, others]).toEqual(['work_checklist_closed', []]);
    discardWorkQueueIssue(anna.db, issue!);
    expect(await goOn()).toEqual([]);
  });

  it('does so before the work is closed, which takes no answers afterwards', async () => {
    await photographAtOnce();
    phones[1]!.gestures.changeStatus({ workId: place, status: 'done' });
    await phones[1]!.sendAllThereIs();
    expect(inCloud()).toEqual(['anna', 'bruno']);
  });
});

it('replaces somebody’s own photo of an asset, and keeps a colleague’s', async () => {
  const { works, checklistAnswers, files } = phone.cloud.state;
  works.put({ ...works.get('int-spine')!, assignedStaffIds: ['dip-anna', 'dip-bruno'] });
  const anna = openPhoneWithCloud('anna', phone.cloud);
  await anna.pull();
  for (const [each, content] of [
    [anna, 'sua'],
    [phone, 'mossa'],
    [phone, 'buona'],
  ] as const) {
    const value = [mediaPlaceholder(await each.shoot('int-spine', content))];
    each.gestures.answerAssetChecklist({ ...aboutTap, answers: [{ fieldId: 'sanificazione-3', value }] });
    await each.sendAllThereIs();
  }
  const photos = [...checklistAnswers].flatMap(({ value }) => value).map((key) => files.get(key)!.content!);
  expect(photos.map((content) => new TextDecoder().decode(content))).toEqual(['sua', 'buona']);
  aMinutePasses();
  await phone.pull();
  expect(unseenPhotos(phone.db)).toEqual([]);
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

it('goes on showing a photo that waits for somebody to try it again, and then adds it', async () => {
  const question = { assetId: null, fieldId: 'montaggio-2' };
  const shown = () => photosOn(readFieldWork(phone.db, workId)!)(question) ?? [];
  const take = async (content: string) => {
    const value = [...shown(), mediaPlaceholder(await phone.shoot(workId, content))];
    phone.gestures.answerChecklist({ workId, answers: [{ fieldId: 'montaggio-2', value }] });
  };
  const lookLater = async () => {
    await phone.sendAllThereIs();
    aMinutePasses();
    await phone.pull();
  };
  await take('arrivata');
  await lookLater();
  await take('interrotta');
  const upload = nextSendable(phone.db).find(({ kind }) => kind === 'uploadWorkMedia')!;
  flag(phone.db, upload.id, 'stale send', SEND_INTERRUPTED_RULE);
  await lookLater();
  expect(shown()).toHaveLength(2);

  retryWorkQueueIssue(phone.db, workQueueIssues(phone.db)[0]!);
  await lookLater();
  await phone.sendAllThereIs();
  expect([...phone.cloud.state.checklistAnswers].flatMap(({ value }) => value)).toHaveLength(2);
});
