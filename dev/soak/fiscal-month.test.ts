/*
 * Simulates three evenings with seed 2 for each key of MACHINES and expects that no problem was
 * noted.
 */
import { expect, it } from 'vitest';
import { MACHINES, type Make } from './fiscal/machines';
import { simulateFiscalMonth } from './fiscal-month';

it.each(Object.keys(MACHINES) as Make[])(
  'has the same documents in the printer, the till and the cloud after each day (%s)',
  { timeout: 120_000 },
  async (make) => {
    const { problems } = await simulateFiscalMonth(make, 2, 3);
    expect(problems).toEqual([]);
  },
);
