import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { resumeParked } from '../../../sync/outbox/queue/command-moves';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import { retryWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { openPhoneWithCloud } from '../technician-fixture';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});

it('keeps the hours of a colleague whose session has ended for them, and nothing waits behind', async () => {
  const phone = openPhoneWithCloud('bruno');
  const { db, gestures, signedOut } = phone;
  await phone.pull();
  const workId = 'int-in-due';
  const before = (await phone.inCloud(workId)).segments.length;
  const added = async () => {
    const { segments, notes } = await phone.inCloud(workId);
    return [segments.slice(before).map(({ staffMemberId }) => staffMemberId), notes.map(({ body }) => body)];
  };
  signedOut.add('anna');
  const hours = { workId, startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' };
  withSigner('anna', () => gestures.addSegment(hours));
  gestures.addNote({ workId, body: 'Montato', inReport: false });
  await phone.sendAllThereIs();
  expect(await added()).toEqual([[], ['Montato']]);

  const [issue] = workQueueIssues(db);
  expect(issue!.text).toMatch(/^È di un collega.* parte da solo appena accede di nuovo/);
  retryWorkQueueIssue(db, issue!);
  await phone.sendAllThereIs();
  resumeParked(db);
  await phone.sendAllThereIs();
  expect(await added()).toEqual([[], ['Montato']]);

  signedOut.delete('anna');
  resumeParked(db);
  await phone.sendAllThereIs();
  expect([await added(), workQueueIssues(db)]).toEqual([[['dip-anna'], ['Montato']], []]);
});
