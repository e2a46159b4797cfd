import { expect, it } from 'vitest';
import { simulateWeek } from './week';

it('brings to the office once what four people did on the road', { timeout: 180_000 }, async () => {
  const { problems } = await simulateWeek(3, 2);
  expect(problems).toEqual([]);
});
