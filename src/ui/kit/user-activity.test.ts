import { afterEach, beforeEach, expect, test, vi } from 'vitest';

type Clock = typeof import('./user-activity');
let clock: Clock;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetModules();
  clock = await import('./user-activity');
});
afterEach(() => void vi.useRealTimers());

async function msUntilQuiet(quietMs: number, maxWaitMs: number): Promise<number> {
  const from = Date.now();
  let took = -1;
  void clock.whenQuiet(quietMs, maxWaitMs).then(() => (took = Date.now() - from));
  await vi.runAllTimersAsync();
  return took;
}

test('a till that nobody has touched is quiet', async () => {
  expect(await msUntilQuiet(2000, 30_000)).toBe(0);
});

test('quiet comes two seconds after the last touch, also of one that comes meanwhile', async () => {
  clock.noteUserActivity();
  vi.advanceTimersByTime(500);
  expect(await msUntilQuiet(2000, 30_000)).toBe(1500);

  clock.noteUserActivity();
  setTimeout(clock.noteUserActivity, 1000);
  expect(await msUntilQuiet(2000, 30_000)).toBe(3000);
});

test('a busy evening does not hold the work back for ever', async () => {
  clock.noteUserActivity();
  const busy = setInterval(clock.noteUserActivity, 1000);
  setTimeout(() => clearInterval(busy), 60_000);
  expect(await msUntilQuiet(2000, 30_000)).toBe(30_000);
  clock.noteUserActivity();
  expect(await msUntilQuiet(2000, 0)).toBe(0);
});

test('quiet comes as soon when the clock was set back', async () => {
  clock.noteUserActivity();
  vi.setSystemTime(Date.now() - 300_000);
  expect(await msUntilQuiet(2000, 30_000)).toBe(2000);
});

test('a listener hears every touch once until it is removed', () => {
  const heard = vi.fn();
  const remove = clock.onUserActivity(heard);
  clock.onUserActivity(heard);
  clock.noteUserActivity();
  expect(heard).toHaveBeenCalledTimes(1);
  remove();
  remove();
  clock.noteUserActivity();
  expect(heard).toHaveBeenCalledTimes(1);
});
