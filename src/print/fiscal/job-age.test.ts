import { expect, it } from 'vitest';
import { isFiscalJobTooOldToAdmit, isJobTooOld } from './job-age';

const NOW = new Date('2026-03-05T22:00:00.000Z');
const ago = (ms: number) => new Date(NOW.getTime() - ms).toISOString();
const MINUTE = 60_000;

it.each<[what: string, jobAt: string, skewMs: number | null, tooOld: boolean]>([
  ['asked for two hours ago', ago(120 * MINUTE), null, false],
  ['asked for a moment before that', ago(120 * MINUTE + 1), null, true],
  ['asked for tomorrow', ago(-1440 * MINUTE), null, false],
  ['made old by a clock that is ahead', ago(124 * MINUTE), 5 * MINUTE, false],
  ['old by a clock that is behind', ago(124 * MINUTE), -5 * MINUTE, true],
  ['old by a clock of which nobody knows', ago(124 * MINUTE), Number.NaN, true],
  ['asked for at no time', 'ieri', null, true],
])('a job %s', (_what, jobAt, skewMs, tooOld) => {
  expect(isJobTooOld(jobAt, NOW, undefined, skewMs)).toBe(tooOld);
  expect(isFiscalJobTooOldToAdmit({ jobAt, alreadyAdmitted: true }, NOW, 120, skewMs)).toBe(false);
});
