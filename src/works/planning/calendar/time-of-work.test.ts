import { expect, it } from 'vitest';
import { wallClockToInstant } from '../../../domain/time/wall-clock';
import { dayTimeLabel, dayTimeOf } from './time-of-work';

const ROME = 'Europe/Rome';
const at = (time: string | null) => time && wallClockToInstant(`2026-03-0${time}`, ROME);

it.each([
  ['6T09:00', '6T10:30', '09:00 – 10:30'],
  ['6T09:00', null, '09:00'],
  ['6T22:00', '7T02:00', '22:00'],
  ['6T22:00', '7T00:00', '22:00 – 00:00'],
  ['5T20:00', '7T08:00', 'Tutto il giorno'],
  ['5T23:30', null, 'fino alle 00:30'],
  [null, null, 'Tutto il giorno'],
])('a work from %s to %s takes of the sixth: %s', (start, end, label) => {
  const work = { plannedStartAt: at(start), plannedEndAt: at(end) };
  expect(dayTimeLabel(dayTimeOf(work, '2026-03-06', ROME))).toBe(label);
});
