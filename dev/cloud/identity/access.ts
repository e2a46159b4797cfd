import type { PermissionKey } from '../../../src/domain/permission-keys';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { GrantRecord } from './records';

/** One permission, any one of several, or none. */
export type Needs = PermissionKey | readonly PermissionKey[] | null;

export const grantsOf = ({ state, user }: CloudContext): GrantRecord[] => state.grants.where('userId', user.id);

/** What the caller may do at a location; refused to who has nothing to do there. */
function grantAt(context: CloudContext, locationId: string): GrantRecord {
  const grant = grantsOf(context).find((candidate) => candidate.locationId === locationId);
  if (!grant) throw refusal('PERMISSION_DENIED', 'location_not_in_scope');
  return grant;
}

/** Without a permission it is enough to belong there. */
export function demand(context: CloudContext, locationId: string, needs: Needs): void {
  demandIn([grantAt(context, locationId)], needs);
}

/** What belongs to the business as a whole is open to who may do it at any of its locations. */
export function demandInBusiness(context: CloudContext, businessId: string, needs: Needs): void {
  demandIn(
    grantsOf(context).filter((grant) => grant.businessId === businessId),
    needs,
  );
}

function demandIn(grants: readonly GrantRecord[], needs: Needs): void {
  const accepted = needs === null ? null : [needs].flat();
  if (grants.some(({ permissions }) => !accepted || accepted.some((key) => permissions.includes(key)))) return;
  throw refusal('PERMISSION_DENIED', undefined, {
    message: `Missing permission ${accepted?.join(' or ') ?? 'to be there'}`,
  });
}
