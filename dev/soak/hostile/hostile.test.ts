import { expect, it } from 'vitest';
import { harass } from './harass';

it.each([1, 2, 3])('a till takes no harm from whoever talks to it (seed %i)', { timeout: 180_000 }, async (seed) => {
  expect(await harass(seed, 60)).toEqual([]);
});
