import { expect, it } from 'vitest';
import { linkedSince } from './linked-since';

it('reads the day on the house’s calendar', () => {
  expect(linkedSince('2026-03-04T23:30:00.000Z')).toBe('5 marzo');
});
