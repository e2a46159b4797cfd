import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PosFieldAddWorkSegmentDocument } from '../../../api/operations/works/field-works';
import { log } from '../../../platform/log';
import { DAY_MS, HOUR_MS } from '../../../domain/time/time-zone';
import { doCreateOrder } from '../../../sync/gestures/order/order-life';
import { discardFlagged, retryFlagged } from '../../../sync/outbox/queue/command-moves';
import { flaggedCommands, pendingKinds } from '../../../sync/outbox/queue/outbox-queries';
import { sendAll } from '../../../sync/send/send-passes';
import { openPhoneWithCloud, type PhoneWithCloud } from '../technician-fixture';
import { closeIncompleteMissing } from './close-incomplete';

const NOW = Date.parse('2026-03-06T08:00:00.000Z');
const workId = 'int-montaggio';
const hours = { workId, startAt: '2026-03-06T08:00:00.000Z', endAt: '2026-03-06T09:00:00.000Z' };

let phone: PhoneWithCloud;
beforeEach(async () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  await phone.pull();
});
afterEach(() => void vi.useRealTimers());

it('leaves to the technician what is missing to close a work', async () => {
  phone.gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([['changeWorkStatus', 'work_close_incomplete']]);
  expect(closeIncompleteMissing(flaggedCommands(phone.db)[0]!.lastError)).toEqual(['customer', 'answers', 'hours']);
});

it('closes a work by itself once its customer has all that an invoice needs', async () => {
  const { cloud, db } = phone;
  phone.gestures.addSegment(hours);
  phone.gestures.addNote({ workId, body: 'Montato', inReport: false });
  // Nothing is asked on this work.
  for (const { id } of cloud.state.workLines.where('workId', workId)) cloud.state.workLines.delete(id);
  await phone.pull();
  phone.gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  expect(closeIncompleteMissing(flaggedCommands(db)[0]!.lastError)).toEqual(['customer']);
  cloud.state.customers.put({ ...cloud.state.customers.get('mario')!, kind: 'fiscal' });
  await phone.pull();
  await phone.sendAllThereIs();
  expect([phone.stuck(), (await phone.inCloud(workId)).status]).toEqual([[], 'done']);
});

it.each<[string, () => unknown]>([
  [
    'the technician has told the rest, though the last gesture is refused',
    () => {
      phone.gestures.addSegment(hours);
      phone.gestures.answerChecklist({ workId, answers: [{ fieldId: 'nobody-asks', value: 'Sì' }] });
    },
  ],
  [
    'the office has entered the hours',
    () => {
      const segment = { ...phone.cloud.state.workSegments.get('int-in-due-ore-1')!, workProductId: null };
      phone.cloud.state.workSegments.put({ ...segment, id: 'office', workId });
    },
  ],
])('closes a work by itself once %s', async (_what, complete) => {
  const { state } = phone.cloud;
  for (const { id } of state.workLines.where('workId', workId)) state.workLines.delete(id);
  state.customers.put({ ...state.customers.get('mario')!, kind: 'fiscal' });
  await phone.pull();
  phone.gestures.addNote({ workId, body: 'Montato', inReport: false });
  phone.gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  expect(closeIncompleteMissing(flaggedCommands(phone.db)[0]!.lastError)).toEqual(['hours']);
  complete();
  await phone.sendAllThereIs();
  await phone.pull();
  await phone.sendAllThereIs();
  expect((await phone.inCloud(workId)).status).toBe('done');
});

it('takes a step that the work has already taken for done, and leaves another one to the technician', async () => {
  const { gestures } = phone;
  gestures.changeStatus({ workId, status: 'in_progress' });
  await phone.sendAllThereIs();
  gestures.changeStatus({ workId, status: 'in_progress' });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
  gestures.changeStatus({ workId, status: 'to_schedule' });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([['changeWorkStatus', 'invalid_status_transition']]);
});

it('sends refused hours again once they are corrected, as one command', async () => {
  const { gestures, db } = phone;
  gestures.addSegment(hours);
  const id = gestures.addSegment({ ...hours, endAt: '2026-03-06T10:00:00.000Z' });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([['addWorkSegment', 'staff_member_segment_overlap']]);
  gestures.updateSegment({ id, workId, startAt: hours.endAt });
  expect(pendingKinds(db, `work:${workId}`)).toEqual(['addWorkSegment']);
  await phone.sendAllThereIs();
  expect((await phone.inCloud(workId)).totalSeconds).toBe(2 * 3600);
});

it('corrects refused hours also when their first send arrives late, and is taken', async () => {
  const { gestures, db, cloud, faults } = phone;
  const inTheWay = gestures.addSegment(hours);
  await phone.sendAllThereIs();
  const longer = { ...hours, endAt: '2026-03-06T09:30:00.000Z' };
  const id = gestures.addSegment(longer);
  faults.next({ kind: 'cut' }, 'PosFieldAddWorkSegment');
  await phone.sendAllThereIs();
  await phone.sendAllThereIs();
  const [refused] = flaggedCommands(db);
  cloud.state.workSegments.delete(inTheWay);
  const late = { headers: { 'x-command-id': refused!.id } };
  const variables = { locationId: 'porto', input: { ...longer, id } };
  await phone.sender.execute(PosFieldAddWorkSegmentDocument, variables, late);

  gestures.updateSegment({ id, workId, endAt: '2026-03-06T10:00:00.000Z' });
  gestures.updateSegment({ id, workId, endAt: '2026-03-06T11:00:00.000Z' });
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
  expect((await phone.inCloud(workId)).totalSeconds).toBe(3 * 3600);
});

it.each([
  ['was lost', () => phone.faults.next({ kind: 'lost' }, 'PosFieldAddWorkSegment'), 2],
  ['never left', () => phone.faults.next({ kind: 'cut' }, 'PosFieldAddWorkSegment'), 2],
  ['was never asked for', null, 1],
] as const)('loses no correction of hours when the answer %s', async (_name, breakLine, commands) => {
  const { gestures, db } = phone;
  const id = gestures.addSegment(hours);
  if (breakLine) {
    breakLine();
    await sendAll(phone.sender, db);
  }
  gestures.updateSegment({ id, workId, endAt: '2026-03-06T10:00:00.000Z' });
  expect(pendingKinds(db, `work:${workId}`)).toHaveLength(commands);
  await phone.sendAllThereIs();
  expect((await phone.inCloud(workId)).totalSeconds).toBe(2 * 3600);
});

it('lets orders past a work command that nobody can send', async () => {
  const { db, gestures } = phone;
  gestures.addNote({ workId, body: 'Ciao', inReport: false });
  const unreadable = gestures.addSegment({ ...hours, workId: 'int-spine' });
  db.run(`UPDATE outbox_command SET variables = '{' WHERE instr(variables, ?)`, [unreadable]);
  const orderId = doCreateOrder(db, { locationId: 'porto', tableId: null, channel: 'dine_in', people: 0 });
  // The cloud's answer can't be written down.
  db.exec(`CREATE TRIGGER broken BEFORE UPDATE OF state ON outbox_command WHEN NEW.state = 'done' AND OLD.kind = 'addWorkNote'
    BEGIN SELECT RAISE(ABORT, 'disk I/O error'); END`);
  phone.active.userId = 'marta';
  const tally = await sendAll(phone.sender, db);
  expect(tally).toMatchObject({ flagged: 1, unanswered: 1, sent: 1 });
  expect(pendingKinds(db, orderId)).toEqual([]);
});

it('keeps what a blocked technician did until they may send it', async () => {
  const { gestures, cloud, db } = phone;
  const parked = () => db.all<{ kind: string }>(`SELECT kind FROM outbox_command WHERE state = 'parked'`).length;
  gestures.recordScan({ assetId: 'caf-001', kind: 'CENSUS', method: 'QR', fix: null });
  gestures.addSegment({ ...hours, workId: 'int-consegna' });
  // The phone comes back after three days: nobody has closed the works of that day.
  vi.setSystemTime(NOW + 3 * DAY_MS + 6 * HOUR_MS);
  await phone.sendAllThereIs();
  expect(parked()).toBe(2);

  // Now this work is late too: it may be changed, and has to be, while the census goes on waiting.
  vi.setSystemTime(NOW + 5 * DAY_MS);
  await phone.pull();
  await phone.sendAllThereIs();
  expect((await phone.inCloud('int-consegna')).segments).toHaveLength(1);
  expect(parked()).toBe(1);

  for (const work of cloud.state.works.where('locationId', 'porto')) cloud.state.works.put({ ...work, status: 'done' });
  await phone.pull();
  await phone.sendAllThereIs();
  expect(parked()).toBe(0);
  expect([...cloud.state.assetScans]).toHaveLength(1);
});

it('sends an answer without the photo that was given up', async () => {
  const { gestures, db } = phone;
  const answerWith = (mediaIds: string[]) =>
    gestures.answerChecklist({
      workId,
      answers: [{ fieldId: 'montaggio-2', value: mediaIds.map((mediaId) => ({ $media: mediaId })) }],
    });
  const [lost, good] = [await phone.shoot(workId), await phone.shoot(workId)];
  await phone.files.delete(db.all<{ local_uri: string }>('SELECT local_uri FROM field_work_media')[0]!.local_uri);
  answerWith([lost, good]);
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([['uploadWorkMedia', 'work_media_file_missing']]);
  discardFlagged(db, flaggedCommands(db)[0]!.id);
  await phone.sendAllThereIs();
  const field = (await phone.inCloud(workId)).checklists.flatMap(({ checklist }) => checklist.fields);
  expect(field.find(({ fieldId }) => fieldId === 'montaggio-2')?.answer?.value).toHaveLength(1);

  answerWith([lost]);
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([['answerWorkChecklist', 'work_media_missing']]);
  retryFlagged(db, flaggedCommands(db)[0]!.id);
  await phone.sendAllThereIs();
  expect(phone.stuck()).toHaveLength(1);
});
