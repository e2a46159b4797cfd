import { expect, it } from 'vitest';
import { simulateDay } from './day';

it.each([1, 2])('leaves every till and the cloud in agreement (seed %i)', { timeout: 60_000 }, async (seed) => {
  const { problems } = await simulateDay(seed, { hours: 1 });
  expect(problems).toEqual([]);
});
