import { expect, test } from 'vitest';
import { resolveWorkCreateAction } from './create-action';

test.each([
  ['all', true, true, 'ask'],
  ['all', false, true, 'create_task'],
  ['interventions', true, true, 'create_intervention'],
  ['interventions', false, true, 'create_task'],
  ['tasks', true, true, 'create_task'],
  ['tasks', true, false, 'create_intervention'],
  ['tasks', false, false, 'none'],
] as const)('list of %s, interventions %s, tasks %s: %s', (list, interventions, tasks, action) => {
  expect(resolveWorkCreateAction(list, { interventions, tasks })).toBe(action);
});
