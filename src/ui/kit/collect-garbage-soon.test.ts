import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { collectGarbageSoon } from './collect-garbage-soon';
import { noteUserActivity } from './user-activity';

vi.mock('react-native-worklets', () => ({ scheduleOnUI: () => {} }));

let start = Date.now();
const collected: number[] = [];

beforeEach(() => {
  // The touches of one test lie long before the next.
  start += 1_000_000;
  vi.useFakeTimers({ now: start });
  collected.length = 0;
  vi.stubGlobal('gc', () => collected.push(Date.now() - start));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const everySecond = Array.from({ length: 90 }, (_, second) => second * 1000);

test.each([
  { asked: [0], touched: [], at: [3000] },
  { asked: [0, 1000], touched: [], at: [3000] },
  { asked: [0], touched: [2000, 4000], at: [7000] },
  { asked: [0], touched: everySecond, at: [60_000] },
  { asked: [], touched: [1000], at: [] },
  { asked: [0, 5000], touched: [], at: [3000, 8000] },
])('asked at $asked with touches at $touched, memory is given back at $at', async ({ asked, touched, at }) => {
  for (const moment of asked) setTimeout(collectGarbageSoon, moment);
  for (const moment of touched) setTimeout(noteUserActivity, moment);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(collected).toEqual(at);
});
