import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { seededRandom } from '../../../dev/cloud/seeded-random';
import { log } from '../../platform/log';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import type { CommandSender } from '../../sync/send/command-sender';
import { mediaPlaceholder } from './media/placeholder';
import { openPhoneWithCloud, type PhoneWithCloud } from './technician-fixture';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-03-06T08:00:00.000Z'), toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

/** What a work holds that the technician has put there. */
const doneOn = async ({ onPhone, inCloud }: PhoneWithCloud, workId: string) =>
  [onPhone(workId), await inCloud(workId)].map((work) => ({
    status: work.status,
    totalSeconds: work.totalSeconds,
    segments: work.segments.map(({ id, startAt, endAt, note }) => ({ id, startAt, endAt, note })),
    lines: work.lines.map(({ id, quantity, assetIds }) => [id, quantity, assetIds]),
    notes: work.notes.map(({ id, body, inReport }) => [id, body, inReport]),
    scanned: work.expectedAssets.map(({ assetId, scanned }) => [assetId, scanned]),
    signedBy: work.customerSignerName,
  }));

it('shows on the phone at once what the cloud answers once it has heard of it', async () => {
  const phone = openPhoneWithCloud();
  const { gestures } = phone;
  await phone.pull();
  const workId = 'int-spine';
  const assetId = 'spi-003';
  const workProductId = 'int-spine-sanificazione';
  const hours = { workId, startAt: '2026-03-06T10:30:00.000Z', endAt: '2026-03-06T11:00:00.000Z' };

  gestures.changeStatus({ workId, status: 'in_progress' });
  const id = gestures.addSegment({ ...hours, note: 'da rifare' });
  gestures.updateSegment({ id, workId, endAt: '2026-03-06T11:45:00.000Z', note: null });
  const mistake = { workId, startAt: '2026-03-06T08:30:00.000Z', endAt: '2026-03-06T09:00:00.000Z' };
  gestures.deleteSegment(gestures.addSegment(mistake), workId);
  gestures.setServiceQuantity({
    workId,
    productId: 'trasporto',
    quantity: '2',
    replacesLineId: 'int-spine-trasporto',
  });
  gestures.addNote({ workId, body: 'Guarnizione da cambiare', inReport: true });
  gestures.recordScan({ workId, assetId, kind: 'WORK', method: 'QR', fix: null });
  gestures.addProductAsset({ workId, workProductId, assetId });
  gestures.answerAssetChecklist({
    workId,
    assetId,
    workProductId,
    answers: [{ fieldId: 'sanificazione-1', value: 'yes' }],
  });
  gestures.setSignature({ workId, signerName: 'Gino Parodi' });
  await phone.sendAllThereIs();

  expect(phone.stuck()).toEqual([]);
  const [onPhone, inCloud] = await doneOn(phone, workId);
  expect(onPhone).toEqual(inCloud);
  expect(onPhone).toMatchObject({ status: 'in_progress', totalSeconds: 75 * 60, signedBy: 'Gino Parodi' });
});

it('finds the assets of a service whose quantity was corrected first', async () => {
  const phone = openPhoneWithCloud();
  const { gestures } = phone;
  await phone.pull();
  const workId = 'int-spine';
  const line = { productId: 'sanificazione', replacesLineId: 'int-spine-sanificazione' };
  gestures.setServiceQuantity({ workId, ...line, quantity: '3' });
  const { expectedAssets, checklists } = phone.onPhone(workId);
  const { assetId, workProductId } = expectedAssets[0]!;
  expect(checklists[0]!.workProductIds).toEqual([workProductId]);
  gestures.recordScan({ workId, assetId, workProductId, kind: 'WORK', method: 'QR', fix: null });
  const answers = [{ fieldId: 'sanificazione-1', value: 'yes' }];
  gestures.answerAssetChecklist({ workId, assetId, workProductId, answers });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
});

it.each([1, 2, 3, 4, 5])(
  'brings a day in the cellars to the cloud once and whole, through cuts, lost answers and restarts (seed %i)',
  async (seed) => {
    const phone = openPhoneWithCloud();
    const { db, gestures, faults, cloud } = phone;
    await phone.pull();
    const workIds = ['int-in-due', 'int-spine', 'int-montaggio', 'int-consegna', 'man-cantina'];
    const pictures = [];
    for (const [index, workId] of workIds.entries()) {
      gestures.addNote({ workId, body: `Nota ${index}`, inReport: false });
      // The hours of a task are nobody's to record.
      if (workId === 'man-cantina') continue;
      const at = (minutes: number) => `2026-03-06T1${index}:${minutes}:00.000Z`;
      const id = gestures.addSegment({ workId, startAt: at(10), endAt: at(20) });
      gestures.updateSegment({ id, workId, endAt: at(40) });
    }
    for (const [workId, fieldId] of [
      ['int-montaggio', 'montaggio-2'],
      ['man-cantina', 'cantina-1'],
    ] as const) {
      const taken = [await phone.shoot(workId, `${workId} 1`), await phone.shoot(workId, `${workId} 2`)];
      gestures.answerChecklist({ workId, answers: [{ fieldId, value: taken.map(mediaPlaceholder) }] });
      pictures.push(`${workId} 1`, `${workId} 2`);
    }

    const line = [{ kind: 'cut' }, { kind: 'lost' }, { kind: 'refused', code: 'THROTTLED' }] as const;
    faults.atRandom({ rate: 0.4, seed, faults: line });
    const random = seededRandom(seed);
    for (let starts = 0, isDrained = false; !isDrained; starts++) {
      expect(starts).toBeLessThan(100);
      let isDead = false;
      const mortal: CommandSender = {
        ...phone.sender,
        async execute(document, variables, options) {
          if (isDead) return new Promise(() => {});
          const isLast = random() < 0.1;
          const answer = await phone.sender.execute(document, variables, options);
          if (!isLast) return answer;
          isDead = true;
          return new Promise(() => {});
        },
      };
      const engine = createSyncEngine(mortal, db);
      engine.start();
      do await vi.advanceTimersByTimeAsync(1000);
      while (!isDead && engine.status().pending > 0);
      engine.stop();
      isDrained = !isDead;
    }
    faults.stop();

    expect(phone.stuck()).toEqual([]);
    for (const workId of workIds) {
      const [onPhone, inCloud] = await doneOn(phone, workId);
      expect(onPhone).toEqual(inCloud);
      expect(inCloud!.notes).toHaveLength(1);
    }
    const answered = [...cloud.state.checklistAnswers].flatMap(({ value }) => value);
    const seen = answered.map((key) => new TextDecoder().decode(cloud.state.files.get(key)!.content!));
    expect(seen.toSorted()).toEqual(pictures);
  },
);
