import { expect, it } from 'vitest';
import type { PermissionKey } from '../permission-keys';
import { workCapabilities, workKeysForKind } from './capabilities';

const granted = (keys: readonly PermissionKey[]) =>
  Object.entries(workCapabilities(keys))
    .filter(([, holds]) => holds)
    .map(([flag]) => flag)
    .sort();

it.each<[what: string, keys: PermissionKey[], flags: string[]]>([
  ['nobody in particular', [], []],
  [
    'an office that only writes',
    ['work.write'],
    ['cancel', 'create', 'hours', 'lines', 'notes', 'priority', 'report', 'reportSend', 'status', 'workWrite'],
  ],
  [
    'a reader of customers',
    ['work.read', 'customer.read'],
    ['customerRead', 'officeCustomers', 'prices', 'readInterventions'],
  ],
  ['a writer of customers who can’t read works', ['customer.read', 'customer.write'], []],
  ['a reader of the staff', ['staff.read'], ['staffRead']],
  ['a technician who may send colleagues', ['workSelf.assignOthers'], ['pickStaff']],
])('%s may do what their keys say', (_what, keys, flags) => {
  expect(granted(keys)).toEqual(flags);
});

it('judges a task by the task keys alone', () => {
  const keys: PermissionKey[] = ['tasks.self', 'work.write'];
  expect(workCapabilities(workKeysForKind(keys, false)).priority).toBe(true);
  expect(granted(workKeysForKind(keys, true))).toEqual([
    'cancel',
    'notes',
    'readInterventions',
    'readTasks',
    'report',
    'status',
  ]);
});
