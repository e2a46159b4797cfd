import { expect, test } from 'vitest';
import { hourBlockBillingState } from './hour-block-billing';

test.each([
  ['F-12', 'upfront', 0, 'invoiced'],
  [null, 'upfront', 10, 'due'],
  [null, 'on_exhaustion', ' 0.5 ', 'not_yet_due'],
  [null, 'on_exhaustion', '-1', 'due'],
  [null, 'on_exhaustion', null, 'due'],
  [null, 'on_exhaustion', 'molte', 'not_yet_due'],
] as const)('invoice %s, billed %s, %s hours left: %s', (invoiceId, billingTrigger, hours, state) => {
  expect(hourBlockBillingState({ invoiceId, billingTrigger }, hours)).toBe(state);
});
