import { expect, test } from 'vitest';
import {
  isOrderable,
  nextOpeningAt,
  nextOrderableAt,
  onlineOrderSlots,
  type OnlineOrderOptions,
} from './online-order-slots';
import type { OpeningHours } from '../../domain/time/opening-hours';
import { instantToWallClock } from '../../domain/time/wall-clock';

const ROME = 'Europe/Rome';

const hours = (days: Record<string, string>): OpeningHours => ({
  days: Object.fromEntries(
    Object.entries(days).map(([day, ranges]) => [
      day,
      ranges.split(' ').map((range) => ({ start: range.slice(0, 5), end: range.slice(6) })),
    ]),
  ),
});
const everyDay = (ranges: string) => hours(Object.fromEntries([1, 2, 3, 4, 5, 6, 7].map((day) => [day, ranges])));

/** Local times of Rome in winter; 5 January 2026 is a Monday. */
const at = (local: string) => new Date(`2026-01-${local}:00+01:00`);
const local = (time: Date | null | undefined) => time && instantToWallClock(time, ROME).slice(8);
/** First and last slot of each day, and how many there are. */
const summary = (days: { date: string; slots: Date[] }[]) =>
  days.map(({ date, slots }) => `${date.slice(8)}: ${local(slots[0])} to ${local(slots.at(-1))}, ${slots.length}`);

const now: OnlineOrderOptions = { window: 'now', daysAhead: 0, askPickupTime: false };
const today: OnlineOrderOptions = { ...now, window: 'today' };
const ahead = (daysAhead: number): OnlineOrderOptions => ({ ...now, window: 'days', daysAhead });

const lunch = everyDay('12:00-15:00');
const lateBar = hours({ 5: '18:00-02:00' });

test.each<[string, OpeningHours, Date, number, OnlineOrderOptions, asap: string | null, days: string[]]>([
  ['an order for now', lunch, at('05T12:07'), 20, now, '05T12:30', ['05: 05T12:30 to 05T14:45, 10']],
  ['now, before the doors open', lunch, at('05T11:40'), 0, now, null, ['05: 05T12:00 to 05T14:45, 12']],
  ['now, on an evening past midnight', lateBar, at('09T23:00'), 30, now, '09T23:30', ['09: 09T23:30 to 10T01:45, 10']],
  ['now, past that midnight', lateBar, at('10T00:50'), 0, now, '10T01:00', ['10: 10T01:00 to 10T01:45, 4']],
  [
    'the kitchen starts once for two openings in a row',
    everyDay('12:00-15:00 15:00-18:00'),
    at('05T10:00'),
    30,
    today,
    '05T12:30',
    ['05: 05T12:30 to 05T17:45, 22'],
  ],
  [
    'hours that go on from midnight are the evening’s',
    hours({ 1: '18:00-23:59', 2: '00:00-02:00 12:00-13:00' }),
    at('05T23:00'),
    0,
    ahead(1),
    '05T23:00',
    ['05: 05T23:00 to 06T01:45, 12', '06: 06T12:00 to 06T12:45, 4'],
  ],
  ['last night’s hours are sold today', lateBar, at('10T00:50'), 0, today, '10T01:00', ['10: 10T01:00 to 10T01:45, 4']],
  [
    'later days don’t make it possible now',
    lunch,
    at('05T16:00'),
    0,
    ahead(2.9),
    null,
    ['06: 06T12:00 to 06T14:45, 12', '07: 07T12:00 to 07T14:45, 12'],
  ],
])('%s', (_, openingHours, time, lead, options, asap, days) => {
  const slots = onlineOrderSlots(openingHours, time, ROME, lead, options);
  expect(local(slots.asapAt)).toBe(asap);
  expect(summary(slots.days)).toEqual(days);
});

test.each([
  [10, 8],
  [-3, 1],
  [NaN, 0],
])('%d days ahead offer %d days', (daysAhead, count) => {
  expect(onlineOrderSlots(lunch, at('05T10:00'), ROME, 0, ahead(daysAhead)).days).toHaveLength(count);
});

test('a kitchen that opens later today takes orders only with a time', () => {
  const slots = onlineOrderSlots(lunch, at('05T11:40'), ROME, 0);
  expect(isOrderable(slots, now)).toBe(false);
  expect(isOrderable(slots, { ...now, askPickupTime: true })).toBe(true);
});

test.each<[OpeningHours, OnlineOrderOptions, orderable: string | null, opening: string | null]>([
  [hours({ 1: '08:00-09:00' }), now, '12T08:00', '12T08:00'],
  [hours({ 1: '08:00-09:00' }), today, '12T08:30', '12T08:00'],
  [hours({ 1: '08:00-08:20', 3: '12:00-15:00' }), now, '07T12:00', '07T12:00'],
  [hours({}), now, null, null],
])('%j asked on Monday at 10 (%j): next order %s, next opening %s', (openingHours, options, orderable, opening) => {
  expect(local(nextOrderableAt(openingHours, at('05T10:00'), ROME, 25, options))).toBe(orderable);
  expect(local(nextOpeningAt(openingHours, at('05T10:00'), ROME))).toBe(opening);
});
