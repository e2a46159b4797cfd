import { setTimeout as pause } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import { atEachStatement, FailingDisk } from '../../store/db/failing-disk-fixture';
import { applyBounds, MAX_SEND_ATTEMPTS } from '../../sync/engine/send-retry-limits';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import { pendingCount } from '../../sync/outbox/queue/outbox-queries';
import { sendAll } from '../../sync/send/send-passes';
import { writeFieldMediaBase64 } from './media/field-media-files';
import { mediaPlaceholder } from './media/placeholder';
import { openPhoneWithCloud } from './technician-fixture';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-03-06T08:00:00.000Z'), toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

const workId = 'int-montaggio';

/** Whoever sees nothing happen taps again. */
function tap<Answer>(gesture: () => Answer): Answer {
  try {
    return gesture();
  } catch (error) {
    if (!(error instanceof DiskError)) throw error;
    return tap(gesture);
  }
}

it('takes a disk that stays full for no refusal', async () => {
  const disk = new FailingDisk();
  const { db, gestures, inCloud, pull, sender, stuck } = openPhoneWithCloud('bruno', createCloud(osteria()), disk);
  await pull();
  gestures.addNote({ workId, body: 'Montato', inReport: true });
  disk.refuses = (sql) => sql.includes(`state = 'done'`);
  for (let attempt = 0; attempt < MAX_SEND_ATTEMPTS; attempt++) await sendAll(sender, db);
  disk.clear();
  await sendAll(sender, db, applyBounds(db, Date.now(), null));
  expect([stuck(), pendingCount(db), (await inCloud(workId)).notes.length]).toEqual([[], 0, 1]);
});

it('loses nothing of a work, and says nothing twice, whichever statement the disk refuses', async () => {
  await atEachStatement(3, async (disk) => {
    const phone = openPhoneWithCloud('bruno', createCloud(osteria()), disk);
    const { db, gestures, sender, cloud } = phone;
    await phone.pull();
    const { id: replacesLineId } = phone.onPhone(workId).lines.find(({ productId }) => productId === 'montaggio')!;
    const engine = createSyncEngine(sender, db);
    return async () => {
      const hours = { workId, startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' };
      tap(() => gestures.addSegment(hours));
      tap(() => gestures.addNote({ workId, body: 'Montato', inReport: true }));
      tap(() => gestures.setServiceQuantity({ workId, productId: 'montaggio', quantity: '5', replacesLineId }));
      const file = (await writeFieldMediaBase64(btoa('foto'), 'jpg'))!;
      const photo = { localUri: file.uri, size: file.size, contentType: 'image/jpeg' };
      tap(() =>
        gestures.together(() => {
          const value = [mediaPlaceholder(gestures.attachMedia({ workId, ...photo, assetType: 'CHECKLIST_PHOTO' }))];
          gestures.answerChecklist({ workId, answers: [{ fieldId: 'montaggio-2', value }] });
        }),
      );

      const unsent = () => tap(() => db.all(`SELECT kind, state, rule FROM outbox_command WHERE state <> 'done'`));
      engine.start();
      for (let seconds = 0; seconds < 1000 && unsent().length > 0; seconds += 1) {
        await vi.advanceTimersByTimeAsync(1000);
        // The photo's file is read from the real disk.
        await pause(1);
      }
      engine.stop();
      while (!(await phone.pull().catch(() => null)));

      disk.clear();
      expect(unsent()).toEqual([]);
      const { lines, notes, segments } = await phone.inCloud(workId);
      expect([notes.length, segments.length]).toEqual([1, 1]);
      expect(lines.map(({ productId, quantity }) => [productId, quantity])).toEqual([
        ['filtro', '1'],
        ['montaggio', '5'],
      ]);
      expect(phone.onPhone(workId)).toMatchObject({ notes: [{ body: 'Montato' }], totalSeconds: 3600 });
      const answered = [...cloud.state.checklistAnswers].filter((answer) => answer.workId === workId);
      expect(answered.map((answer) => answer.value)).toHaveLength(1);
    };
  });
}, 120_000);
