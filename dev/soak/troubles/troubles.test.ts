import { expect, it } from 'vitest';
import { simulateDay } from '../day';
import { ALL_TROUBLES } from './troubles';

it('closes an evening to the cent on which everything goes wrong', { timeout: 180_000 }, async () => {
  const { problems } = await simulateDay(11, { hours: 1, troubles: ALL_TROUBLES });
  expect(problems).toEqual([]);
});
