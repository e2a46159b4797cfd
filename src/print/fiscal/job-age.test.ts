import { expect, it } from 'vitest';
import { isJobTooOld } from './job-age';

const NOW = new Date('2026-03-05T22:00:00.000Z');
const ago = (ms: number) => new Date(NOW.getTime() - ms).toISOString();
const MINUTE = 60_000;

it.each<[what: string, jobAt: string, tooOld: boolean]>([
  ['asked for two hours ago', ago(120 * MINUTE), false],
  ['asked for a moment before that', ago(120 * MINUTE + 1), true],
  ['asked for tomorrow', ago(-1440 * MINUTE), false],
  ['asked for at no time', 'ieri', true],
])('a job %s', (_what, jobAt, tooOld) => {
  expect(isJobTooOld(jobAt, NOW)).toBe(tooOld);
});
