import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { PermissionKey } from './permission-keys';
import type { GrantRecord } from './records';

export const grantsOf = ({ state, user }: CloudContext): GrantRecord[] => state.grants.where('userId', user.id);

/** What the caller may do at a location; refused to who has nothing to do there. */
export function grantAt(context: CloudContext, locationId: string): GrantRecord {
  const grant = grantsOf(context).find((candidate) => candidate.locationId === locationId);
  if (!grant) throw refusal('PERMISSION_DENIED', 'location_not_in_scope');
  return grant;
}

export const mayAt = (context: CloudContext, locationId: string, permission: PermissionKey): boolean =>
  grantAt(context, locationId).permissions.includes(permission);

export function demand(context: CloudContext, locationId: string, permission: PermissionKey): void {
  if (mayAt(context, locationId, permission)) return;
  throw refusal('PERMISSION_DENIED', undefined, { message: `Missing permission ${permission}` });
}
