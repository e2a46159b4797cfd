/*
 * Plays one phone used by several people against a cloud held in memory, and looks at what becomes
 * of commands signed by somebody who can't send just then. Gestures put commands in the queue,
 * withSigner decides in whose name, and sending passes carry them to the cloud. The tests change
 * sessions or assignments directly between those steps, so the order of gesture, change and
 * sending is what makes each case. Results are read from the cloud's state and from the issues
 * that the phone lists.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { resumeParked } from '../../../sync/outbox/queue/command-moves';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import { sendAll } from '../../../sync/send/send-passes';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../stuck/settle-issue';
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
  // New periods are told apart by position: whatever comes after this count has been added by the
  // test.
  const before = (await phone.inCloud(workId)).segments.length;
  const added = async () => {
    const { segments, notes } = await phone.inCloud(workId);
    return [segments.slice(before).map(({ staffMemberId }) => staffMemberId), notes.map(({ body }) => body)];
  };
  signedOut.add('anna');
  const hours = { workId, startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' };
  // Anna's hours go into the queue before Bruno's note on the same work, so the note arrives only
  // if it doesn't wait for them.
  withSigner('anna', () => gestures.addSegment(hours));
  gestures.addNote({ workId, body: 'Montato', inReport: false });
  await phone.sendAllThereIs();
  expect(await added()).toEqual([[], ['Montato']]);

  const [issue] = workQueueIssues(db);
  expect(issue!.text).toMatch(/^È di un collega.* parte da solo appena accede di nuovo/);
  // Neither a retry by hand nor resuming what is parked helps while Anna is still signed out: the
  // hours stay on the phone and the cloud still shows just the note.
  retryWorkQueueIssue(db, issue!);
  await phone.sendAllThereIs();
  resumeParked(db);
  await phone.sendAllThereIs();
  expect(await added()).toEqual([[], ['Montato']]);

  signedOut.delete('anna');
  resumeParked(db);
  await phone.sendAllThereIs();
  // One 'dip-anna' shows that the hours went under her name from Bruno's phone, and that the tries
  // before left no second period.
  expect([await added(), workQueueIssues(db)]).toEqual([[['dip-anna'], ['Montato']], []]);
});

it('takes what somebody corrects who is back, when the answer to their hours was lost before', async () => {
  const { cloud, db, faults, gestures, sender, signedOut, ...phone } = openPhoneWithCloud('bruno');
  await phone.pull();
  const workId = 'int-in-due';
  const id = withSigner('anna', () =>
    gestures.addSegment({ workId, startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' }),
  );
  // The cloud takes the hours and only its answer goes missing, so the phone can't know that the
  // period until 07:00 is already there.
  faults.next({ kind: 'lost' }, 'PosFieldAddWorkSegment');
  await sendAll(sender, db);
  signedOut.add('anna');
  await phone.sendAllThereIs();
  signedOut.delete('anna');
  resumeParked(db);
  const endAt = '2026-03-06T08:00:00.000Z';
  // The period keeps its id and now ends at 08:00. Repeating the first command wouldn't be enough,
  // because the cloud already has that id with the old end.
  withSigner('anna', () => gestures.updateSegment({ id, workId, endAt }));
  await phone.sendAllThereIs();
  expect([cloud.state.workSegments.get(id)?.endAt, workQueueIssues(db)]).toEqual([endAt, []]);
});

it('bills a quantity once that a colleague corrects anew while the first one waits for its person', async () => {
  const { cloud, db, gestures, signedOut, ...phone } = openPhoneWithCloud('bruno');
  await phone.pull();
  const workId = 'int-in-due';
  const { id: replacesLineId } = cloud.state.workLines
    .where('workId', workId)
    .find((line) => line.serviceId === 'tubo')!;
  const tube = { workId, productId: 'tubo' };
  signedOut.add('anna');
  const annas = withSigner('anna', () => gestures.setServiceQuantity({ ...tube, quantity: '8', replacesLineId }));
  await phone.sendAllThereIs();
  await phone.pull();
  // Bruno's 9 replaces Anna's 8, a line that the cloud has never had. Were the two sent without
  // regard to each other, the bill could show the pipe twice; it has to end with 9 alone.
  gestures.setServiceQuantity({ ...tube, quantity: '9', replacesLineId: annas });
  await phone.sendAllThereIs();
  signedOut.delete('anna');
  resumeParked(db);
  await phone.sendAllThereIs();
  const lines = cloud.state.workLines.where('workId', workId).filter(({ serviceId }) => serviceId === 'tubo');
  expect([lines.map(({ quantity }) => quantity), workQueueIssues(db)]).toEqual([['9'], []]);
});

it('gives up the hours of somebody who has lost the work, and nothing that a colleague has done on the same phone', async () => {
  const { cloud, db, gestures, active, ...phone } = openPhoneWithCloud('anna');
  const workId = 'int-in-due';
  await phone.pull();
  const hours = { workId, startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' };
  const annas = withSigner('anna', () => gestures.addSegment(hours));
  // The cloud takes the work from Anna while her hours are still queued; the phone hears of it
  // only by sending or pulling.
  cloud.state.works.put({ ...cloud.state.works.get(workId)!, assignedStaffIds: ['dip-bruno'] });
  await phone.sendAllThereIs();
  active.userId = 'bruno';
  const brunos = withSigner('bruno', () => gestures.addSegment(hours));
  await phone.pull();

  const [issue] = workQueueIssues(db);
  expect(issue).toMatchObject({ colleague: 'un collega', willLose: [expect.stringMatching('periodo')] });
  // Discarding concerns the commands behind this one issue. Bruno's hours have the same times on
  // the same work and must still arrive.
  discardWorkQueueIssue(db, issue!);
  await phone.sendAllThereIs();
  const { workSegments } = cloud.state;
  expect([workSegments.get(annas), workSegments.get(brunos)?.staffMemberId]).toEqual([undefined, 'dip-bruno']);
});

it.each([
  ['has lost the work', 'int-in-due', ['dip-bruno']],
  ['has to close another one first', 'int-scaduto', ['dip-anna']],
])('lets a colleague on the same phone go on while somebody %s', async (_why, changedId, assignedStaffIds) => {
  const { cloud, gestures, active, ...phone } = openPhoneWithCloud('anna');
  const { works, workSegments } = cloud.state;
  const workId = 'int-in-due';
  await phone.pull();
  const before = works.get(changedId)!;
  works.put({ ...before, assignedStaffIds });
  const hours = { workId, startAt: '2026-03-06T06:00:00.000Z', endAt: '2026-03-06T07:00:00.000Z' };
  // Anna's hours are queued first, so Bruno's would be stuck behind them if a refusal held up
  // everybody's commands for the work.
  const ids = ['anna', 'bruno'].map((userId) => withSigner(userId, () => gestures.addSegment(hours)));
  const arrived = () => ids.map((id) => workSegments.get(id)?.staffMemberId);
  active.userId = 'bruno';
  await phone.sendAllThereIs();
  expect(arrived()).toEqual([undefined, 'dip-bruno']);

  // Nobody retries by hand here: once the cloud has its former record back and Anna is the active
  // user, a pull is enough for her hours to go.
  works.put(before);
  active.userId = 'anna';
  await phone.pull();
  await phone.sendAllThereIs();
  expect(arrived()).toEqual(['dip-anna', 'dip-bruno']);
});
