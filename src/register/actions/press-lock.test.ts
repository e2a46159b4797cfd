import { expect, it } from 'vitest';
import { createPrebillPressLock } from './press-lock';

it('takes a second tap for the same pre-bill, unless the first one failed', () => {
  let now = 50;
  const lock = createPrebillPressLock(() => now);
  const pressAt = (at: number) => {
    now = at;
    return lock.press();
  };
  expect([50, 1549, 1550].map(pressAt)).toEqual([true, false, true]);
  lock.release();
  expect(pressAt(1551)).toBe(true);
});
