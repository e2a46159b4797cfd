import { expect, test } from 'vitest';
import { isScheduledOrder } from './scheduled-order';

test.each([
  ['2026-01-05T11:00:00.001+01:00', true],
  [new Date('2026-01-05T10:00Z'), false],
  ['soon', false],
  [null, false],
])('released at %s, an order is held back at 11: %s', (kitchenReleaseAt, scheduled) => {
  expect(isScheduledOrder({ kitchenReleaseAt }, new Date('2026-01-05T11:00+01:00'))).toBe(scheduled);
});
