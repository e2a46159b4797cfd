import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../domain/time/time-zone';
import { log } from '../../../platform/log';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../../store/permissions/ids';
import { attachServerContactRecorder, houseNow, noteServerDate } from '../../../store/server-clock';
import { readMyStaffMemberId } from '../../../store/settings/operator';
import { findAssetByCode } from '../store/field-assets';
import { readFieldWork, readLocationFieldWorks, readOverdueFieldWorks } from '../store/field-works';
import { readWorkCustomers } from '../store/work-customers';
import { takeWorkInHand } from '../store/works-in-hand';
import { discardWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { openPhoneWithCloud, PORTO } from '../technician-fixture';
import { fieldPullScope, fieldWindowOf } from './field-scope';
import { pullFieldWorks } from './pull-field-works';
import { areWorksHere } from './works-here';

const NOW = Date.parse('2026-03-06T18:00:00.000Z');

beforeEach(() => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

it('looks at nine days of the calendar, also when the clocks change in between', () => {
  expect(fieldWindowOf(new Date('2024-03-31T10:00:00.000Z'), 'Europe/Rome')).toEqual({
    from: '2024-03-29T23:00:00.000Z',
    to: '2024-04-07T21:59:59.999Z',
  });
  expect(fieldPullScope(['workSelf.read', 'tasks.self'])).toEqual({ enabled: true, assets: true });
  expect(fieldPullScope(['tasks.self'])).toEqual({ enabled: true, assets: false });
  expect(fieldPullScope(['work.read'])).toEqual({ enabled: false, assets: false });
});

it('takes nobody’s day for empty before their works were read', async () => {
  const { db, pull } = openPhoneWithCloud('irene');
  writeActivePermissions(db, PORTO, ['workSelf.read'], '');
  expect(areWorksHere(db, PORTO, 'irene')).toBe(false);
  await pull();
  expect(['irene', 'bruno'].map((userId) => areWorksHere(db, PORTO, userId))).toEqual([true, false]);
});

it('keeps on the phone what a technician has to do, and nothing that was taken from them', async () => {
  const phone = openPhoneWithCloud('anna');
  const { db, cloud } = phone;
  const ids = () => readLocationFieldWorks(db, PORTO).map(({ id }) => id);
  expect(await phone.pull()).toEqual({ saved: 4, heldBack: 0, blocked: false });
  expect(ids()).toEqual(['int-ieri', 'int-in-due', 'int-prossimo', 'int-senza-fine']);
  expect(readMyStaffMemberId(db, asUserId('anna'), asLocationId(PORTO))).toBe('dip-anna');
  expect(findAssetByCode(db, PORTO, 'spi001')).toMatchObject({ code: 'SPI-001', name: 'Spina per la birra' });

  cloud.state.works.put({ ...cloud.state.works.get('int-prossimo')!, assignedStaffIds: ['dip-bruno'] });
  phone.gestures.addNote({ workId: 'int-senza-fine', body: 'Chiamare prima', inReport: false });
  cloud.state.works.put({ ...cloud.state.works.get('int-senza-fine')!, assignedStaffIds: [] });
  const putDown = takeWorkInHand('int-prossimo');
  await phone.pull();
  expect(ids()).toContain('int-prossimo');
  putDown();
  await phone.pull();
  // What the cloud hasn't heard yet isn't thrown away with its work.
  expect(ids()).toEqual(['int-ieri', 'int-in-due', 'int-senza-fine']);
});

it('keeps today’s works, though the phone took another day for today until the cloud answered', async () => {
  const phone = openPhoneWithCloud('anna');
  const { db, files, sender, faults } = phone;
  await phone.pull();
  const ids = () => readLocationFieldWorks(db, PORTO).map(({ id }) => id);
  const before = ids();
  const detach = attachServerContactRecorder(db);
  vi.setSystemTime(NOW - 20 * DAY_MS);
  faults.next({ kind: 'cut' }, 'PosMyWorkBlock');
  await pullFieldWorks({
    db,
    files,
    async execute(...question) {
      const answer = await sender.execute(...question);
      noteServerDate(new Date(NOW).toUTCString());
      return answer;
    },
    locationId: PORTO,
    timeZone: 'Europe/Rome',
    now: houseNow,
    assets: false,
    activeUserId: () => 'anna',
    onResumed: () => {},
  });
  detach();
  expect(ids()).toEqual(before);
});

it('knows without a network whom the works are for, and whether an invoice can be made out to them', async () => {
  const phone = openPhoneWithCloud();
  const { customers } = phone.cloud.state;
  const known = () =>
    readWorkCustomers(phone.db, PORTO)
      .map(({ id, lite }) => `${id}${lite ? ' lite' : ''}`)
      .toSorted();
  await phone.pull();
  const before = known();
  expect(before).toContain('mario lite');
  // What waits on the phone keeps the work as it is there, not its customer.
  phone.gestures.addNote({ workId: 'int-montaggio', body: 'Fatto', inReport: false });
  customers.put({ ...customers.get('mario')!, kind: 'fiscal' });
  await phone.pull();
  expect(known()).toEqual(before.map((customer) => customer.replace('mario lite', 'mario')).toSorted());
});

it('keeps a work that nobody has closed until its deadline, though the phone was off when its day ended', async () => {
  const phone = openPhoneWithCloud('anna');
  const { db, cloud } = phone;
  vi.setSystemTime(NOW - DAY_MS / 2);
  await phone.pull();
  vi.setSystemTime(NOW + 1.75 * DAY_MS);
  await phone.pull();
  expect(readOverdueFieldWorks(db, PORTO).map(({ id }) => id)).toEqual(['int-ieri', 'int-in-due']);

  cloud.state.works.put({ ...cloud.state.works.get('int-in-due')!, assignedStaffIds: ['dip-bruno'] });
  cloud.state.works.put({ ...cloud.state.works.get('int-ieri')!, status: 'done' });
  await phone.pull();
  await phone.pull();
  expect(readOverdueFieldWorks(db, PORTO)).toEqual([]);
  expect(readFieldWork(db, 'int-in-due')).toBeNull();
});

it('lets a technician close a work whose "Fatto" was refused days ago', async () => {
  const phone = openPhoneWithCloud('bruno');
  const { db } = phone;
  const workId = 'int-montaggio';
  await phone.pull();
  phone.gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  vi.setSystemTime(NOW + 2 * DAY_MS);
  await phone.pull();
  discardWorkQueueIssue(db, workQueueIssues(db)[0]!);
  await phone.pull();
  expect(readOverdueFieldWorks(db, PORTO)).toContainEqual(expect.objectContaining({ id: workId, status: 'scheduled' }));
});

it('brings their day to somebody with tasks only, and what is overdue though the list is refused', async () => {
  const phone = openPhoneWithCloud('piero');
  const onPhone = () => readLocationFieldWorks(phone.db, PORTO).map(({ id }) => id);
  const refused = { kind: 'refused', code: 'PERMISSION_DENIED' } as const;
  phone.faults.next(refused, 'PosFieldWorksWindow');
  await phone.pull();
  expect(onPhone()).toEqual([]);
  await phone.pull();
  expect(onPhone()).toEqual(['man-furgone']);

  vi.setSystemTime(NOW + 4 * DAY_MS);
  phone.faults.next(refused, 'PosFieldWorksWindow');
  await phone.pull();
  expect(readOverdueFieldWorks(phone.db, PORTO).map(({ id }) => id)).toEqual(['man-furgone']);
});

it('learns who somebody is once the office has put them on the staff', async () => {
  const phone = openPhoneWithCloud('irene');
  const { staffMembers } = phone.cloud.state;
  const irene = staffMembers.where('userId', 'irene')[0]!;
  staffMembers.put({ ...irene, userId: null });
  await phone.pull();
  staffMembers.put(irene);
  await phone.pull();
  expect(readMyStaffMemberId(phone.db, asUserId('irene'), asLocationId(PORTO))).toBe(irene.id);
});

it('goes on with what it has when an answer is missing, and drops nothing without the list', async () => {
  const phone = openPhoneWithCloud('anna');
  await phone.pull();
  const before = readLocationFieldWorks(phone.db, PORTO);
  phone.faults.next({ kind: 'cut' }, 'PosMyWorkBlock');
  phone.faults.next({ kind: 'cut' }, 'PosFieldWork');
  expect(await phone.pull()).toMatchObject({ saved: 3, blocked: false });
  phone.faults.next({ kind: 'cut' }, 'PosFieldWorksWindow');
  await expect(phone.pull()).rejects.toThrow();
  expect(readLocationFieldWorks(phone.db, PORTO)).toEqual(before);
});

it.each([
  ['back before', -HOUR_MS, -HOUR_MS],
  ['forward meanwhile', 0, HOUR_MS],
])(
  'keeps a note that the cloud took while it answered, on a phone whose clock was set %s',
  async (_, before, later) => {
    const phone = openPhoneWithCloud('anna');
    const { db, gestures, sender } = phone;
    const workId = 'int-ieri';
    const write = async (body: string) => {
      gestures.addNote({ workId, body, inReport: false });
      await phone.sendAllThereIs();
    };
    await phone.pull();
    await write('Prima');
    vi.setSystemTime(NOW + before);
    await pullFieldWorks({
      db,
      async execute(document, variables, options) {
        const answer = await sender.execute(document, variables, options);
        if ((variables as { id?: string }).id === workId) {
          vi.setSystemTime(NOW + later);
          await write('Intanto');
        }
        return answer;
      },
      files: phone.files,
      locationId: PORTO,
      timeZone: 'Europe/Rome',
      assets: true,
      now: () => new Date(),
      activeUserId: () => 'anna',
      onResumed: () => {},
    });
    expect(phone.onPhone(workId).notes.map(({ body }) => body)).toEqual(['Prima', 'Intanto']);
  },
);

it.each(['PosMyStaffMemberId', 'PosMyWorkBlock', 'PosFieldWorksWindow', 'PosFieldWork', 'PosFieldAssets'])(
  'stores nothing as the works of whoever takes over the phone during %s',
  async (operation) => {
    const phone = openPhoneWithCloud('bruno');
    const { db, calls } = phone;
    phone.active.userId = 'anna';
    calls.push = (...made) => {
      if (made[0]!.operation === operation) phone.active.userId = 'bruno';
      return Array.prototype.push.apply(calls, made);
    };
    await expect(phone.pull()).rejects.toThrow('another account');
    expect(readMyStaffMemberId(db, asUserId('bruno'), asLocationId(PORTO))).toBeUndefined();
    if (operation !== 'PosFieldAssets') expect(readLocationFieldWorks(db, PORTO)).toEqual([]);
  },
);
