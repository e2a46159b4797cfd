import { WorkKind } from '../../../src/api/schema-enums';
import type { PermissionKey } from '../../../src/domain/permission-keys';
import type { CloudContext } from '../context';
import { grantsOf } from '../identity/access';
import { refusal } from '../refusal';

export type Duty = 'cancel' | 'create' | 'hours' | 'lines' | 'read' | 'report' | 'send' | 'status';

/** The office reaches every work, a technician their own. */
export type Scope = 'office' | 'own';

interface KeysOfKind {
  office: { read: PermissionKey; write: PermissionKey };
  own: Partial<Record<Duty, PermissionKey>>;
}

const KEYS: Record<WorkKind, KeysOfKind> = {
  INTERVENTION: {
    office: { read: 'work.read', write: 'work.write' },
    own: {
      cancel: 'workSelf.cancel',
      create: 'workSelf.create',
      hours: 'workSelf.hours',
      lines: 'workSelf.lines',
      read: 'workSelf.read',
      report: 'workSelf.report',
      send: 'workSelf.reportSend',
      status: 'workSelf.status',
    },
  },
  TASK: {
    office: { read: 'tasks.read', write: 'tasks.write' },
    own: {
      cancel: 'tasks.self',
      create: 'tasks.selfCreate',
      read: 'tasks.self',
      report: 'tasks.self',
      status: 'tasks.self',
    },
  },
};

export const READS_WORKS: readonly PermissionKey[] = Object.values(KEYS).flatMap(({ office, own }) => [
  office.read,
  own.read!,
]);

/** Nothing of a work is ever done through somebody else's till. */
export function holds(context: CloudContext, locationId: string, key: PermissionKey | undefined): boolean {
  if (!key || context.forwardedBy) return false;
  return grantsOf(context).some((grant) => grant.locationId === locationId && grant.permissions.includes(key));
}

export function scopeOf(context: CloudContext, locationId: string, kind: WorkKind, duty: Duty): Scope | null {
  const { office, own } = KEYS[kind];
  if (holds(context, locationId, duty === 'read' ? office.read : office.write)) return 'office';
  return holds(context, locationId, own[duty]) ? 'own' : null;
}

export function demandScope(context: CloudContext, locationId: string, kind: WorkKind, duty: Duty): Scope {
  const scope = scopeOf(context, locationId, kind, duty);
  if (scope) return scope;
  const permission = KEYS[kind].own[duty] ?? KEYS[kind].office.write;
  throw refusal('PERMISSION_DENIED', undefined, { permission, message: `Missing permission ${permission}` });
}

export const isOfficeOf = (context: CloudContext, locationId: string, kind: WorkKind): boolean =>
  holds(context, locationId, KEYS[kind].office.write);
