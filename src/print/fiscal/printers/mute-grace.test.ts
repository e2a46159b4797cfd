import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';
import { createMuteGrace } from './mute-grace';
import { createPrinterReadings } from './printer-readings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each<[was: PrinterHealth, back: boolean, isOn: boolean, told: number]>([
  ['ok', false, true, 1],
  ['ok', true, false, 0],
  ['no_paper', false, false, 0],
])('waits a minute for a printer that was %s (back in time: %s)', (health, isBack, isOn, told) => {
  const onOver = vi.fn<() => void>();
  const now = () => new Date();
  const grace = createMuteGrace({ now, isRestarting: () => false, isAwaited: () => true, onOver });
  const readings = createPrinterReadings(now, grace.hear);
  readings.noteHealth('rt', { health, detail: null });
  readings.noteSilence('rt');
  vi.advanceTimersByTime(59_000);
  if (isBack) readings.noteWork('rt');
  expect([grace.isOn('rt'), onOver.mock.calls.length]).toEqual([isOn, 0]);
  vi.advanceTimersByTime(1000);
  // Going on being silent is no news.
  if (!isBack) readings.noteSilence('rt');
  vi.advanceTimersByTime(60_000);
  expect([grace.isOn('rt'), onOver.mock.calls.length]).toEqual([false, told]);
});
