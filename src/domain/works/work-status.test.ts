import { expect, test } from 'vitest';
import { allowedTransitions, toWorkStatusArray, WORK_STATUS_ORDER, workStatusPlan } from './work-status';

test.each([
  ['to_schedule', 'to_schedule*', 'schedule', 'cancel canceled'],
  ['scheduled', 'to_schedule scheduled*', 'done', 'start in_progress, cancel canceled'],
  ['in_progress', 'to_schedule scheduled*', 'done', 'hold on_hold, cancel canceled'],
  ['on_hold', 'to_schedule scheduled*', 'done', 'resume in_progress, cancel canceled'],
  ['done', 'to_schedule scheduled done*', null, 'reopen in_progress, cancel canceled'],
  ['canceled', '', null, 'reopen to_schedule, reopen scheduled'],
  ['DONE', '', null, ''],
])('the plan of a work that is %s', (status, reached, primary, secondary) => {
  const plan = workStatusPlan(status, false);
  const steps = plan.steps.filter((step) => step.reached || step.current);
  expect(steps.map(({ key, current }) => key + (current ? '*' : '')).join(' ')).toBe(reached);
  expect(plan.primary && ('to' in plan.primary ? plan.primary.to : plan.primary.kind)).toBe(primary);
  expect(plan.secondary.map(({ key, to }) => `${key} ${to}`).join(', ')).toBe(secondary);
});

test('a date is all that an unplanned work lacks', () => {
  expect(workStatusPlan('to_schedule', true).primary).toEqual({ kind: 'set_status', to: 'scheduled' });
});

test('a plan offers no move that the work can’t make', () => {
  for (const status of WORK_STATUS_ORDER) {
    const { primary, secondary } = workStatusPlan(status, true);
    const targets = [...(primary ? [primary] : []), ...secondary].flatMap((action) =>
      'to' in action ? action.to : [],
    );
    expect(allowedTransitions(status)).toEqual(expect.arrayContaining(targets));
  }
});

test.each([
  ['done,,scheduled,done', ['done', 'scheduled']],
  ['done, scheduled', ['done']],
  [[7, 'on_hold'], ['on_hold']],
  ['', []],
  [7, []],
])('%j names the statuses %j', (value, statuses) => {
  expect(toWorkStatusArray(value)).toEqual(statuses);
});
