import { expect, it } from 'vitest';
import { wallClockToInstant } from '../../../domain/time/wall-clock';
import { assignLanes } from './lanes';
import { blockPosition, groupByDay, hourRange } from './time-grid';

const ROME = 'Europe/Rome';
const DAY = '2026-03-06';
const MARCH = { from: '2026-03-01', to: '2026-03-31' };

const work = (from: string, to: string | null, day = DAY) => ({
  plannedStartAt: wallClockToInstant(`${day}T${from}`, ROME),
  plannedEndAt: to && wallClockToInstant(to.includes('T') ? to : `${day}T${to}`, ROME),
});

it('lists a work under every day that it touches, the earliest first', () => {
  const late = work('22:00', '2026-03-07T02:00');
  const untilMidnight = work('20:00', '2026-03-07T00:00');
  const byDay = groupByDay([late, untilMidnight, { plannedStartAt: null, plannedEndAt: null }], ROME, MARCH);
  expect([...byDay]).toEqual([
    [DAY, [untilMidnight, late]],
    ['2026-03-07', [late]],
  ]);
});

it('lists a work with a slip in its year under the days that are shown, and under no others', () => {
  const endless = work('09:00', '9999-12-31T10:00');
  expect(groupByDay([endless], ROME, { from: DAY, to: '2026-03-07' })).toEqual(
    new Map([
      [DAY, [endless]],
      ['2026-03-07', [endless]],
    ]),
  );
});

it.each([
  ['07:00', '09:00', { top: 0, height: 56 }],
  ['10:00', '10:10', { top: 112, height: 28 }],
  ['10:00', '09:00', { top: 112, height: 56 }],
  ['07:00', '08:00', null],
  ['19:00', '20:00', null],
])('draws a work from %s to %s', (from, to, position) => {
  expect(blockPosition(work(from, to), DAY, ROME)).toEqual(position);
});

it.each([
  ['of a usual day', DAY, '09:00', '18:30', [8, 19]],
  ['before opening', DAY, '06:30', '07:00', [6, 19]],
  ['of ten minutes in the evening', DAY, '19:10', '19:20', [8, 20]],
  ['past midnight', DAY, '23:00', '2026-03-07T01:00', [8, 24]],
  ['in the evening after the clocks went forward', '2026-03-29', '19:00', '20:00', [8, 20]],
  ['in the morning after the clocks went back', '2026-10-25', '07:00', '08:00', [7, 19]],
])('shows the hours of a work %s', (_name, day, from, to, [startHour, endHour]) => {
  const late = work(from, to, day);
  const range = hourRange([late], [day], ROME);
  expect(range).toEqual({ startHour, endHour });
  expect(blockPosition(late, day, ROME, range)).not.toBeNull();
});

it.each(['2026-03-29', '2026-10-25'])(
  'draws a work at its hour on %s, though the clocks changed in the night',
  (day) => {
    const range = { startHour: 0, endHour: 24 };
    expect(blockPosition(work('10:00', '11:00', day), day, ROME, range)).toEqual({ top: 560, height: 56 });
  },
);

it('puts works at the same time side by side', () => {
  const blocks = [
    { top: 0, height: 56 },
    { top: 28, height: 56 },
    { top: 56, height: 28 },
    { top: 112, height: 28 },
  ];
  expect(assignLanes(blocks).map(({ lane, lanes }) => [lane, lanes])).toEqual([
    [0, 2],
    [1, 2],
    [0, 2],
    [0, 1],
  ]);
});
