import { expect, it } from 'vitest';
import { createFaults, type Fault } from './faults';

const CUT: Fault = { kind: 'cut' };
const LOST: Fault = { kind: 'lost' };

it('keeps a planned fault for the operation it is meant for', () => {
  const faults = createFaults();
  faults.next(LOST, 'RecordPayment');
  faults.next(CUT);
  const calls = ['query Me { me { id } }', 'query Me { me { id } }', 'mutation RecordPayment($input: X!) { a }'];
  expect(calls.map((call) => faults.of(call)?.kind)).toEqual(['cut', undefined, 'lost']);
});

it('replays the same bad day from the same seed, at about the rate asked for', () => {
  const day = (seed: number) => {
    const faults = createFaults();
    faults.atRandom({ rate: 0.2, seed, faults: [CUT, LOST] });
    return Array.from({ length: 500 }, () => faults.of('')?.kind);
  };
  expect(day(1)).toEqual(day(1));
  expect(day(1)).not.toEqual(day(2));
  const bad = day(1).filter(Boolean).length;
  expect(bad).toBeGreaterThan(75);
  expect(bad).toBeLessThan(125);
});
