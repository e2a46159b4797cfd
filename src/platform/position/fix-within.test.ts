import { expect, it } from 'vitest';
import { fixWithin } from './fix-within';

const timestamp = Date.parse('2026-03-06T08:00:00.000Z');
const coords = { latitude: 44.4, longitude: 8.95, accuracy: 12 };

it('answers where the device is', async () => {
  const fix = { latitude: 44.4, longitude: 8.95, accuracyM: 12, mocked: null, at: '2026-03-06T08:00:00.000Z' };
  expect(await fixWithin(1000, async () => ({ coords, timestamp }))).toEqual(fix);
});

it.each([
  ['never comes', () => new Promise<never>(() => {})],
  ['can’t be had', () => Promise.reject(new Error('Location services are off'))],
])('answers nothing for a position that %s', async (_name, locate) => {
  expect(await fixWithin(10, locate)).toBeNull();
});
