import { expect, test } from 'vitest';
import { orderRouteStops } from './staff-routes';

const stop = (id: string, hour: number | null, ...assignedStaffIds: string[]) => ({
  id,
  plannedStartAt: hour === null ? null : new Date(Date.UTC(2026, 2, 7, hour)).toISOString(),
  assignedStaffIds,
});

test('everybody gets a route in the order of its times, and the works of nobody come last', () => {
  const stops = [
    stop('D', null, 's1'),
    stop('C', 7),
    stop('A', 9, 's2'),
    stop('B', 8, 's2', 's1', 's2'),
    stop('E', 9, 's2'),
  ];
  expect(
    orderRouteStops(stops).map((route) => [route.staffMemberId, route.stops.map(({ id }) => id).join('')]),
  ).toEqual([
    ['s1', 'BD'],
    ['s2', 'BAE'],
    [null, 'C'],
  ]);
});
