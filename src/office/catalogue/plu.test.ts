import { expect, test, vi } from 'vitest';
import { generatePlu } from './plu';

test('a code has its full length whatever the name and the chance', () => {
  vi.spyOn(Math, 'random')
    .mockReturnValueOnce(0)
    .mockReturnValueOnce(1 - Number.EPSILON);
  expect(generatePlu('Tè', 'BAR')).toBe('BAR-TXX-0000');
  expect(generatePlu('caffè lungo', 'BAR')).toBe('BAR-CAF-ZZZZ');
});
