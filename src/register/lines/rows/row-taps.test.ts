import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { RowTaps } from './row-taps';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('counts a double tap as one, two rows as two, and nothing on the row that comes up after one was removed', () => {
  const taps = new RowTaps(300);
  const count = (rowId: string, afterMs: number) => {
    vi.advanceTimersByTime(afterMs);
    return taps.count(rowId);
  };
  expect([count('soup', 0), count('soup', 150), count('cake', 50), count('cake', 400)]).toEqual([
    true,
    false,
    true,
    true,
  ]);
  taps.rowGone();
  expect([count('soup', 200), count('soup', 200), count('soup', 400)]).toEqual([false, false, true]);
  vi.advanceTimersByTime(500);
  taps.drawn();
  expect(count('soup', 50)).toBe(false);
});
