import { expect, it } from 'vitest';
import { splitCaption, splitPartsOf, stepCovered, stepParts } from './split-parts';

it('never has a guest pay more parts than are left', () => {
  expect(stepParts({ splitParts: '4', partsCovered: '3' }, -1, 1)).toEqual({ splitParts: '3', partsCovered: '2' });
  const steps = [1, 1, -1, -1] as const;
  let values = { partsCovered: '1' };
  const covered = steps.map((by) => (values = stepCovered(values, by, 2)).partsCovered);
  expect(covered).toEqual(['2', '2', '1', '1']);
});

it.each([
  ['1', 0, 1000, '1 parte su 3 · €3,34 a parte'],
  ['2', 0, 1000, '2 parti su 3 · €3,33–€3,34 a parte'],
  ['3', 1, 667, 'Scegli quante parti paga adesso.'],
  ['2', 1, 500, 'La quota di €6,66 supera quello che resta da incassare (€5,00): sblocca e ridividi il resto.'],
])('%s parts after %i, with %i cents due: %s', (partsCovered, paidParts, remainingCents, caption) => {
  const split = splitPartsOf({ splitParts: '3', partsCovered }, paidParts);
  expect(splitCaption(split, { baseCents: 1000, paidParts }, { remainingCents, locked: true })).toBe(caption);
});
