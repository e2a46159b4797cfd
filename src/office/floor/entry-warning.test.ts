import { expect, test } from 'vitest';
import { shouldWarnOnEntry } from './entry-warning';

test.each([
  ['anna', 4, true],
  ['anna', 5, false],
  ['anna', -1, false],
  ['bruno', 4, false],
])('%s changed the order %d minutes before Bruno opens it: warn %s', (actorUserId, minutes, warn) => {
  expect(shouldWarnOnEntry({ actorUserId, at: 0 }, 'bruno', minutes * 60_000)).toBe(warn);
});
