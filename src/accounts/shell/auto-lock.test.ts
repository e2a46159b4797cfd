import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { foreground } from '../../platform/foreground/index';
import { noteUserActivity } from '../../ui/kit/user-activity';
import { startAutoLock } from './auto-lock';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

let comeBack: (active: boolean) => void;
const lock = vi.fn<() => void>();
let stop: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  lock.mockClear();
  vi.spyOn(foreground, 'onChange').mockImplementation((listener) => {
    comeBack = listener;
    return () => {};
  });
  noteUserActivity();
  vi.advanceTimersByTime(60 * MINUTE);
  stop = startAutoLock(5, lock);
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

it('counts from the last touch, and from the unlocking at the earliest', () => {
  vi.advanceTimersByTime(4 * MINUTE + 50 * SECOND);
  noteUserActivity();
  vi.advanceTimersByTime(5 * MINUTE - SECOND);
  expect(lock).not.toHaveBeenCalled();
  vi.advanceTimersByTime(30 * SECOND + SECOND);
  expect(lock).toHaveBeenCalled();
});

it('comes in time when the clock was set back', () => {
  vi.setSystemTime(Date.now() - 60 * MINUTE);
  vi.advanceTimersByTime(5 * MINUTE);
  expect(lock).toHaveBeenCalled();
});

it('holds for a tablet that slept, before anybody touches it', () => {
  vi.setSystemTime(Date.now() + 8 * 60 * MINUTE);
  comeBack(true);
  expect(lock).toHaveBeenCalled();
});
