import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { instantToWallClock } from '../../../domain/time/wall-clock';
import type { FieldWork } from '../../../domain/works/field-work';
import { log } from '../../../platform/log';
import { flag } from '../../../sync/outbox/queue/command-moves';
import { queuedInLane } from '../../../sync/outbox/queue/outbox-queries';
import { createWorkGestures } from '../gestures/work-gestures';
import { dropFieldWorksExcept } from '../store/field-works';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { openPhoneWithCloud, PORTO } from '../technician-fixture';
import { fetchMyWorkSegments } from './fetch-my-work-segments';
import { leftOfEarlierPlan, movedAlong, overlapWarning, proposedHours } from './overlaps';
import { mergeOwnSegments, ownSegments, serverSegmentsWindow, type OwnSegment } from './own-segments';

const ROME = 'Europe/Rome';
const NOW = '2026-03-06T13:37:00.000Z';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse(NOW), toFake: ['Date'] });
  vi.spyOn(log, 'info').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

/** On the clock of Rome. */
const onDay = (day: string, start: string, end: string, workLabel = '#1042'): OwnSegment => ({
  id: `${workLabel} ${start}`,
  workLabel,
  startAt: `${day}T${start}:00.000+01:00`,
  endAt: `${day}T${end}:00.000+01:00`,
});
const hours = (start: string, end: string, workLabel?: string) => onDay('2026-03-06', start, end, workLabel);

/** "6T14:30" */
const dayAndClock = (instant: string) => instantToWallClock(instant, ROME).slice('2026-03-0'.length);

type Planned = { startAt: string; endAt: string | null } | null;

function proposedOn(now: string, segments: readonly OwnSegment[], planned: Planned): string[] {
  const { startAt, endAt } = proposedHours(new Date(now), ROME, segments, planned?.startAt, planned?.endAt);
  return [startAt, endAt].map(dayAndClock);
}

it.each([
  ['nothing recorded', [], null, '13:30', '14:30'],
  ['hours until two', [hours('13:00', '14:00')], null, '14:00', '14:30'],
  ['hours until ten past two', [hours('13:00', '14:10')], null, '14:15', '14:30'],
  ['hours that touch', [hours('12:00', '13:30')], null, '13:30', '14:30'],
  ['hours until later', [hours('13:00', '14:50'), hours('13:00', '14:00')], null, '14:30', '14:30'],
  ['a plan that ended within the hour', [], hours('09:00', '13:40'), '09:00', '14:30'],
  ['a plan for this morning', [], hours('09:00', '10:00'), '09:00', '10:00'],
  ['a plan for this morning without an end', [], { ...hours('09:00', '10:00'), endAt: null }, '09:00', '10:00'],
  ['recorded hours in the plan', [hours('09:30', '10:00')], hours('09:00', '11:00'), '10:00', '11:00'],
  ['recorded hours at its end', [hours('10:30', '12:00')], hours('09:00', '11:00'), '09:00', '10:30'],
  ['recorded hours all over it', [hours('08:00', '10:00')], hours('09:00', '10:00'), '13:30', '14:30'],
  ['a plan for yesterday', [], onDay('2026-03-05', '09:00', '10:00'), '13:30', '14:30'],
  ['a plan for yesterday and today', [], { ...hours('', '14:00'), startAt: '2026-03-05T08:00Z' }, '13:30', '14:30'],
  ['a plan for later', [], hours('16:00', '17:00'), '13:30', '14:30'],
])('proposes hours that are free, with %s', (_name, segments, planned, start, end) => {
  expect(proposedOn('2026-03-06T13:37:00.000Z', segments, planned)).toEqual([`6T${start}`, `6T${end}`]);
});

it.each([
  ['at its end', '14:35', [hours('08:00', '10:30')], '10:30', '14:30'],
  ['that is over by half', '18:05', [hours('08:00', '11:00')], '11:00', '14:30'],
  ['that is over', '19:05', [hours('08:00', '12:00'), hours('12:00', '14:00')], '14:00', '17:30'],
  ['after an emergency', '14:35', [hours('10:30', '11:30'), hours('08:00', '10:30')], '11:30', '14:30'],
  ['after a job that was on time', '14:35', [hours('08:00', '10:15')], '10:15', '14:30'],
])('moves a job along behind others that took longer: one told %s', (_when, clock, told, start, end) => {
  const job = hours('10:15', '13:45');
  const plan = movedAlong({ plannedStartAt: job.startAt, plannedEndAt: job.endAt }, told);
  const planned = { startAt: plan.plannedStartAt!, endAt: plan.plannedEndAt };
  expect(proposedOn(`2026-03-06T${clock}+01:00`, told, planned)).toEqual([`6T${start}`, `6T${end}`]);
});

const yesterday = (start: string, end: string) => onDay('2026-03-05', start, end);
const until = (startAt: string, endAt: string) => ({ startAt: `${startAt}+01:00`, endAt: `${endAt}+01:00` });

it.each([
  ['a morning', yesterday('08:00', '12:00'), [], ['5T08:00', '5T12:00']],
  ['a part of it', yesterday('08:00', '12:00'), [yesterday('07:00', '09:30')], ['5T09:30', '5T12:00']],
  ['nothing', yesterday('08:00', '12:00'), [yesterday('08:00', '12:00')], null],
  ['no hours of two days', until('2026-03-04T14:00', '2026-03-05T12:00'), [], ['5T12:00', '5T12:00']],
  ['nothing of a night that ended today', until('2026-03-05T22:00', '2026-03-06T00:30'), [], null],
  ['nothing of today', hours('08:00', '09:00'), [], null],
  ['nothing without a plan', { startAt: null, endAt: null }, [], null],
])('offers what is left of the plan for an earlier day: %s', (_what, { startAt, endAt }, segments, left) => {
  const plan = { plannedStartAt: startAt, plannedEndAt: endAt };
  const offered = leftOfEarlierPlan(new Date(NOW), ROME, segments, plan);
  expect(offered && [offered.startAt, offered.endAt].map(dayAndClock)).toEqual(left);
});

it.each([
  ['at its end', '01:10', '6T01:00'],
  ['in the evening after it', '18:05', '6T00:30'],
])('proposes the whole of a night that is told %s', (_when, clock, end) => {
  const planned = { startAt: '2026-03-05T22:00+01:00', endAt: '2026-03-06T00:30+01:00' };
  expect(proposedOn(`2026-03-06T${clock}+01:00`, [], planned)).toEqual(['5T22:00', end]);
});

it.each([
  ['in the evening', '18:05', [hours('08:00', '09:00'), hours('09:00', '10:30'), hours('10:30', '12:00')]],
  ['right after the last one', '10:35', [hours('09:00', '09:30'), hours('09:30', '10:00'), hours('10:00', '10:30')]],
])('proposes each of the jobs that are told %s as it was planned', (_when, clock, jobs) => {
  const plans = jobs.map(({ startAt, endAt }) => ({ plannedStartAt: startAt, plannedEndAt: endAt }));
  const now = new Date(`2026-03-06T${clock}+01:00`);
  const told: OwnSegment[] = [];
  for (const [index, { startAt, endAt }] of jobs.entries()) {
    const others = plans.toSpliced(index, 1);
    told.push({ ...jobs[index]!, ...proposedHours(now, ROME, told, startAt, endAt, others) });
  }
  const clocks = (periods: readonly OwnSegment[]) =>
    periods.map((job) => `${dayAndClock(job.startAt)} ${dayAndClock(job.endAt)}`);
  expect(clocks(told)).toEqual(clocks(jobs));
});

it('proposes the time until now where the next job was canceled', () => {
  const [job, next] = [hours('08:00', '09:00'), hours('09:00', '09:30')];
  const canceled = { plannedStartAt: next.startAt, plannedEndAt: next.endAt, status: 'canceled' } as const;
  const now = new Date('2026-03-06T09:45+01:00');
  const { startAt, endAt } = proposedHours(now, ROME, [], job.startAt, job.endAt, [canceled]);
  expect([startAt, endAt].map(dayAndClock)).toEqual(['6T08:00', '6T09:45']);
});

it('leaves the next job its time, where both are told after it and the one before took longer', () => {
  const told = [hours('08:00', '10:30')];
  const planned = (start: string, end: string) => ({
    plannedStartAt: hours(start, end).startAt,
    plannedEndAt: hours(start, end).endAt,
  });
  const plan = movedAlong(planned('10:00', '11:00'), told);
  const now = new Date('2026-03-06T12:10+01:00');
  const { startAt, endAt } = proposedHours(now, ROME, told, plan.plannedStartAt, plan.plannedEndAt, [
    planned('11:00', '12:00'),
  ]);
  expect([startAt, endAt].map(dayAndClock)).toEqual(['6T10:30', '6T11:30']);
});

it('names the recorded hours that are in the way, but not those being edited', () => {
  const edited = hours('10:00', '11:00');
  const segments = [hours('09:00', '10:30'), edited, hours('11:00', '12:00', 'un altro intervento')];
  const warning = (start: string, end: string) => {
    const { startAt, endAt } = hours(start, end);
    return overlapWarning(startAt, endAt, segments, edited.id, ROME);
  };
  expect(warning('10:00', '11:30')).toBe(
    'Si sovrappone alle ore di #1042 (09:00–10:30), un altro intervento (11:00–12:00)',
  );
  expect(warning('10:30', '11:00')).toBeNull();
  vi.setSystemTime('2026-03-07T08:00:00.000Z');
  expect(warning('10:00', '11:00')).toBe('Si sovrappone alle ore di #1042 (6 mar 09:00–10:30)');
});

it('knows the technician’s own hours, also before the cloud has said who they are', () => {
  const segment = (id: string, staffMemberId: string) => ({ id, staffMemberId, startAt: NOW, endAt: NOW });
  const works = [
    { number: 7, assignedStaffIds: ['a', 'b'], segments: [segment('new', ''), segment('a1', 'a'), segment('b1', 'b')] },
    { number: 8, assignedStaffIds: ['a'], segments: [] },
  ] as unknown as FieldWork[];
  const ids = (staffId?: string | null) => ownSegments(works, staffId).map(({ id }) => id);
  expect([ids(), ids('b'), ids(null)]).toEqual([['new', 'a1'], ['new', 'b1'], ['new']]);
});

it('tells apart whose hours they are on a shared phone, before the cloud has heard of any', async () => {
  const phone = openPhoneWithCloud('anna');
  const { db } = phone;
  await phone.pull();
  const facts = { db, locationId: PORTO, businessId: 'levante', now: () => new Date() };
  const gestures = createWorkGestures({ ...facts, signerUserId: () => 'anna' });
  const given = { workId: 'int-in-due', startAt: '2026-03-06T08:00:00.000Z', endAt: '2026-03-06T09:00:00.000Z' };
  const first = gestures.addSegment(given);
  const onPhone = (staffId: string) => ownSegments([phone.onPhone(given.workId)], staffId).map(({ id }) => id);
  expect([onPhone('dip-anna').includes(first), onPhone('dip-bruno')]).toEqual([true, []]);

  gestures.addSegment(given);
  // What is left is a work of both.
  dropFieldWorksExcept(db, PORTO, [given.workId]);
  flag(db, queuedInLane(db, 'work:int-in-due')[1]!.id, 'refused', 'staff_member_segment_overlap');
  expect(workQueueIssues(db)[0]!.text).toContain('si sovrappone ad altre tue ore: #');
});

it('asks the cloud for the hours on other works', async () => {
  const phone = openPhoneWithCloud();
  await phone.pull();
  const given = { workId: 'int-montaggio', startAt: '2026-03-06T08:00:00.000Z', endAt: '2026-03-06T09:00:00.000Z' };
  const id = phone.gestures.addSegment(given);
  await phone.sendAllThereIs();
  const window = serverSegmentsWindow('2026-03-06', ROME)!;
  const { execute } = phone.sender;

  const answered = (await fetchMyWorkSegments(execute, PORTO, window))!;
  const work = phone.onPhone('int-montaggio');
  expect(answered).toContainEqual({ id, workLabel: `#${work.number}`, startAt: given.startAt, endAt: given.endAt });
  const merged = mergeOwnSegments(ownSegments([work]), answered);
  expect(merged.filter((segment) => segment.id === id)).toHaveLength(1);

  const warn = vi.spyOn(log, 'warn').mockReturnValue();
  phone.active.userId = 'nadia';
  expect(await fetchMyWorkSegments(execute, PORTO, window)).toBeNull();
  expect(warn).not.toHaveBeenCalled();
  phone.faults.next({ kind: 'cut' }, 'PosMyWorkSegments');
  expect(await fetchMyWorkSegments(execute, PORTO, window)).toBeNull();
  expect(warn).toHaveBeenCalledOnce();
});
