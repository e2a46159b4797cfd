import { expect, it } from 'vitest';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { RemoteWork } from '../../../api/operations/works/works';
import type { PermissionKey } from '../../../domain/permission-keys';
import { workCapabilities } from '../../../domain/works/capabilities';
import type { FieldWork } from '../../../domain/works/field-work';
import { officeFacts } from './office-facts';

const NOW = new Date('2026-03-07T12:00:00.000Z');
const late = { status: 'in_progress', plannedStartAt: '2026-03-07T08:00:00.000Z', plannedEndAt: null } as const;
const work = { ...late, id: '1', kind: 'INTERVENTION', customerId: 'bar' } as RemoteWork;
const task = { ...work, kind: 'TASK', customerId: null } as RemoteWork;
const local = { ...late, deadlineExtensions: [] as FieldWork['deadlineExtensions'] } as FieldWork;
const customers = [{ id: 'bar', addresses: [{}] }] as WorkCustomerItem[];

const seen = (permissions: PermissionKey[], given: { work: RemoteWork; locked?: boolean; local?: FieldWork }) =>
  officeFacts(
    { caps: workCapabilities(permissions), permissions, customers, locked: false, local: null, ...given },
    NOW,
  );

const OFFICE: PermissionKey[] = ['work.read', 'work.write', 'staff.read'];

it('opens to the office all that an invoice or a cancellation hasn’t closed', () => {
  const all = { dove: true, quando: true, lavoro: true, chi: true };
  expect(seen(OFFICE, { work })).toMatchObject({ mayEdit: all, mayEditLines: true, plan: { canRecord: true } });
  expect(seen(OFFICE, { work, locked: true })).toMatchObject({
    mayEdit: { dove: false, quando: false, lavoro: true, chi: true },
    mayEditLines: false,
    plan: { canRecord: true },
  });
  expect(seen(OFFICE, { work: { ...work, status: 'canceled' } })).toMatchObject({
    mayEdit: { dove: false, quando: false, lavoro: false, chi: false },
    mayEditLines: false,
    plan: { canRecord: false, primary: null },
  });
});

it('asks the rights of tasks about a task, and lets more time be asked for where the phone has it', () => {
  expect(seen(OFFICE, { work: task })).toMatchObject({
    mayEdit: { quando: false, chi: false },
    plan: { primary: null },
  });
  const own: PermissionKey[] = ['tasks.self'];
  expect(seen(own, { work: task, local })).toMatchObject({
    mayAskMoreTime: true,
    plan: { primary: { kind: 'close' } },
  });
  expect(seen(own, { work: task }).mayAskMoreTime).toBe(false);
  expect(seen(['workSelf.status'], { work, local }).mayAskMoreTime).toBe(false);
});
