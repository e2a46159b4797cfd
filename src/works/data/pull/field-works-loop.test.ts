import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { FIELD_PULL_INTERVAL_MS, requestFieldWorksPull, startFieldWorksPull } from './field-works-loop';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(log, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

it('pulls once at a time, again when asked meanwhile, and never after it was stopped', async () => {
  let end = () => {};
  let fail = () => {};
  const pull = vi.fn(
    () =>
      new Promise<void>((resolve, reject) => {
        end = resolve;
        fail = () => reject(new Error('no line'));
      }),
  );
  let tell = (_status: { online: boolean }) => {};
  const stop = startFieldWorksPull({
    pull,
    subscribeStatus: (listener) => {
      tell = listener;
      return () => {};
    },
    onForeground: () => () => {},
  });
  const settled = async (settle: () => void) => {
    settle();
    await vi.advanceTimersByTimeAsync(0);
    return pull.mock.calls.length;
  };

  for (let times = 0; times < 3; times++) requestFieldWorksPull();
  expect(pull).toHaveBeenCalledTimes(1);
  expect(await settled(fail)).toBe(2);
  expect(await settled(end)).toBe(2);

  tell({ online: true });
  expect(pull).toHaveBeenCalledTimes(2);
  tell({ online: false });
  tell({ online: true });
  expect(pull).toHaveBeenCalledTimes(3);
  await settled(end);
  await vi.advanceTimersByTimeAsync(FIELD_PULL_INTERVAL_MS);
  expect(pull).toHaveBeenCalledTimes(4);

  requestFieldWorksPull();
  stop();
  expect(await settled(end)).toBe(4);
});
