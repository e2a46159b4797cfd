import { DAY_MS, HOUR_MS, MINUTE_MS, type Instant } from './time-zone';

export interface ElapsedSpan {
  unit: 'seconds' | 'minutes' | 'hours' | 'days';
  value: number;
}

const UNITS = [
  { unit: 'days', ms: DAY_MS },
  { unit: 'hours', ms: HOUR_MS },
  { unit: 'minutes', ms: MINUTE_MS },
  { unit: 'seconds', ms: 1000 },
] as const;

/** In whole units, of the largest that has passed once. A clock that runs ahead counts as no time at all. */
export function elapsedSince(start: Instant, now: Instant): ElapsedSpan | null {
  const span = Math.max(0, Number(now) - Number(start));
  if (Number.isNaN(span)) return null;
  const { unit, ms } = UNITS.find((candidate) => span >= candidate.ms) ?? UNITS[3];
  return { unit, value: Math.floor(span / ms) };
}
