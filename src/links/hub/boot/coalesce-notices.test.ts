import { expect, it, vi } from 'vitest';
import { coalesceNotices } from './coalesce-notices';

it('runs once more after any number of notices, also when a run has failed', async () => {
  const ends: (() => void)[] = [];
  const task = vi.fn(() => new Promise((_, fail) => ends.push(() => fail(new Error('offline')))));
  const notice = coalesceNotices(task);
  for (let count = 0; count < 4; count++) notice();
  expect(task).toHaveBeenCalledTimes(1);
  ends[0]!();
  await vi.waitFor(() => expect(task).toHaveBeenCalledTimes(2));
  ends[1]!();
  await new Promise((resolve) => setTimeout(resolve));
  expect(task).toHaveBeenCalledTimes(2);
  notice();
  expect(task).toHaveBeenCalledTimes(3);
});
