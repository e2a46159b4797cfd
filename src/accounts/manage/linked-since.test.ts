import { expect, it } from 'vitest';
import { linkedSince } from './linked-since';

it('reads the day on the device’s own calendar', () => {
  // The tests run thirteen hours ahead of Greenwich.
  expect(linkedSince('2026-03-04T11:30:00.000Z')).toBe('5 marzo');
});
