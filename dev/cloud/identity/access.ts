import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { PermissionKey } from './permission-keys';
import type { GrantRecord } from './records';

export const grantsOf = ({ state, user }: CloudContext): GrantRecord[] => state.grants.where('userId', user.id);

/** What the caller may do at a location; refused to who has nothing to do there. */
function grantAt(context: CloudContext, locationId: string): GrantRecord {
  const grant = grantsOf(context).find((candidate) => candidate.locationId === locationId);
  if (!grant) throw refusal('PERMISSION_DENIED', 'location_not_in_scope');
  return grant;
}

/** Without a permission it is enough to belong there. */
export function demand(context: CloudContext, locationId: string, permission: PermissionKey | null): void {
  demandIn([grantAt(context, locationId)], permission);
}

/** What belongs to the business as a whole is open to who may do it at any of its locations. */
export function demandInBusiness(context: CloudContext, businessId: string, permission: PermissionKey | null): void {
  demandIn(
    grantsOf(context).filter((grant) => grant.businessId === businessId),
    permission,
  );
}

function demandIn(grants: readonly GrantRecord[], permission: PermissionKey | null): void {
  if (grants.some(({ permissions }) => permission === null || permissions.includes(permission))) return;
  throw refusal('PERMISSION_DENIED', undefined, { message: `Missing permission ${permission ?? 'to be there'}` });
}
