import { randomUUID } from 'node:crypto';
import { seededRandom } from './seeded-random';

/** Where the cloud takes time and ids from, so that a simulation can give it both. */
export interface Clock {
  /** Milliseconds, as `Date.now` gives them. */
  now(): number;
  newId(): string;
}

export const systemClock: Clock = { now: () => Date.now(), newId: () => randomUUID() };

/** The same seed gives the same ids in the same order; time is the simulation's own. */
export function seededClock(seed: number, now: () => number): Clock {
  const random = seededRandom(seed);
  const hex = (digits: number) =>
    Math.floor(random() * 16 ** digits)
      .toString(16)
      .padStart(digits, '0');
  return { now, newId: () => `${hex(8)}-${hex(4)}-4${hex(3)}-8${hex(3)}-${hex(12)}` };
}

/**
 * Instants that never repeat, each later than the one before: a till that asks for what changed after the last
 * change it saw misses nothing, however many changes fall into one millisecond.
 */
export function risingInstants(clock: Clock): () => string {
  let last = 0;
  return () => {
    last = Math.max(clock.now(), last + 1);
    return new Date(last).toISOString();
  };
}
