import { expect, it } from 'vitest';
import { simulateGuests } from './guest-evening';

it.each([1, 2])('lets every guest pay what they had, once (seed %i)', { timeout: 180_000 }, async (seed) => {
  const { problems } = await simulateGuests(seed);
  expect(problems).toEqual([]);
});
