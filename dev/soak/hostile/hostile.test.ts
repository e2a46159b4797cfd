import { expect, it } from 'vitest';
import { harass } from './harass';

// A busy machine may stop a till for a moment, but not three times at the same place.
it.each([1, 2, 3])(
  'a till takes no harm from whoever talks to it (seed %i)',
  { timeout: 180_000, retry: 2 },
  async (seed) => {
    expect(await harass(seed, 60)).toEqual([]);
  },
);
