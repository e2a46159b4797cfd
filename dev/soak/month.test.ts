import { expect, it } from 'vitest';
import { simulateMonth } from './month';

it('goes on the next day from where the till, the cloud and the devices were', { timeout: 120_000 }, async () => {
  const { problems } = await simulateMonth(8, { evenings: 2, hours: 1 / 4, troubles: [] });
  expect(problems).toEqual([]);
});
