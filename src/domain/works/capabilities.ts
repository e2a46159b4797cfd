import type { PermissionKey } from '../permission-keys';

/** What whoever is signed in may do with the works of a location. */
export interface WorkCapabilities {
  create: boolean;
  createTask: boolean;
  readInterventions: boolean;
  readTasks: boolean;
  status: boolean;
  cancel: boolean;
  hours: boolean;
  lines: boolean;
  report: boolean;
  notes: boolean;
  reportSend: boolean;
  prices: boolean;
  /** The office's powers over a work, not only over its priority. */
  priority: boolean;
  /** Reads the office's customers, not only those one works for. */
  officeCustomers: boolean;
  staffRead: boolean;
  pickStaff: boolean;
  officeCustomerWrite: boolean;
  customerRead: boolean;
  customerWrite: boolean;
  customerPromote: boolean;
  contractWrite: boolean;
  workWrite: boolean;
}

export function workCapabilities(keys: readonly PermissionKey[]): WorkCapabilities {
  const held = new Set(keys);
  const office = held.has('work.write');
  const officeOr = (key: PermissionKey) => office || held.has(key);
  const officeCustomers = held.has('work.read') && held.has('customer.read');
  const officeCustomerWrite = officeCustomers && held.has('customer.write');
  return {
    create: officeOr('workSelf.create'),
    createTask: held.has('tasks.write') || held.has('tasks.selfCreate'),
    readInterventions: held.has('work.read') || held.has('workSelf.read'),
    readTasks: held.has('tasks.read') || held.has('tasks.self'),
    status: officeOr('workSelf.status'),
    cancel: officeOr('workSelf.cancel'),
    hours: officeOr('workSelf.hours'),
    lines: officeOr('workSelf.lines'),
    report: officeOr('workSelf.report'),
    notes: officeOr('workSelf.report'),
    reportSend: officeOr('workSelf.reportSend'),
    prices: held.has('work.read'),
    priority: office,
    officeCustomers,
    staffRead: held.has('staff.read'),
    pickStaff: (office && held.has('staff.read')) || held.has('workSelf.assignOthers'),
    officeCustomerWrite,
    customerRead: officeCustomers || held.has('workSelf.customerRead'),
    customerWrite: officeCustomerWrite || held.has('workSelf.customerWrite'),
    customerPromote: officeCustomerWrite || held.has('workSelf.customerPromote'),
    contractWrite: held.has('contract.write'),
    workWrite: office,
  };
}

const TASK_KEYS: readonly (readonly [taskKey: PermissionKey, workKeys: readonly PermissionKey[]])[] = [
  ['tasks.read', ['work.read']],
  ['tasks.write', ['work.write']],
  ['tasks.self', ['workSelf.read', 'workSelf.status', 'workSelf.cancel', 'workSelf.report']],
  ['tasks.selfCreate', ['workSelf.create']],
];

/** Tasks have rights of their own. Named as those of an intervention, they let every page ask the same questions. */
export function workKeysForKind(keys: readonly PermissionKey[], isTask: boolean): readonly PermissionKey[] {
  if (!isTask) return keys;
  return [
    ...keys.filter((key) => !key.startsWith('work.') && !key.startsWith('workSelf.')),
    ...TASK_KEYS.flatMap(([taskKey, workKeys]) => (keys.includes(taskKey) ? workKeys : [])),
  ];
}
