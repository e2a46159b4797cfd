import { expect, it } from 'vitest';
import { atTime, clockTime } from './clock-time';

it('tells the hour of the house, wherever the device was set up, and nothing of a time that can’t be read', () => {
  expect([clockTime('2026-03-01T07:05:00Z'), atTime('2026-03-01T07:05:00Z')]).toEqual(['08:05', 'alle 08:05']);
  expect([clockTime('soon'), atTime('soon')]).toEqual(['', '']);
});
