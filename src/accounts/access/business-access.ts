import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  MyBusinessesDocument,
  PosAccessDocument,
  PosKnownPermissionKeysDocument,
} from '../../api/operations/tills/identity';
import type { PermissionKey } from '../../domain/permission-keys';
import { log } from '../../platform/log';

/** What a user may do in a business, or at one location of it. */
export interface AccessRecord {
  permissions: readonly PermissionKey[];
  /** The keys that the server knows; null when it didn't say. */
  knownKeys: ReadonlySet<string> | null;
}

export interface BusinessAccess {
  /** Null when the user belongs to no business. */
  businessId: string | null;
  businessCount: number;
  access: AccessRecord;
}

const TIME_LIMIT_MS = 8000;

/**
 * What the signed-in user may do in the wanted business, or in the first of theirs. Null when the cloud doesn't tell in
 * time: a till must open without it.
 */
export async function loadAccess(
  executor: GraphqlExecutor,
  businessId?: string | null,
  locationId?: string | null,
): Promise<BusinessAccess | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<null>((resolve) => {
    timer = setTimeout(() => {
      log.warn('accesso: permessi non letti in tempo');
      resolve(null);
    }, TIME_LIMIT_MS);
  });
  const answer = readAccess(executor, businessId, locationId).catch((error: unknown) => {
    log.warn('accesso: permessi non letti', error instanceof Error ? error.message : error);
    return null;
  });
  return Promise.race([answer, late]).finally(() => clearTimeout(timer));
}

async function readAccess(
  executor: GraphqlExecutor,
  wantedId?: string | null,
  locationId?: string | null,
): Promise<BusinessAccess> {
  const { myBusinesses } = await executor.execute(MyBusinessesDocument);
  const business = myBusinesses.find(({ id }) => id === wantedId) ?? myBusinesses[0];
  if (!business) return { businessId: null, businessCount: 0, access: { permissions: [], knownKeys: null } };

  const options = locationId ? { headers: { 'x-location-id': locationId } } : {};
  const [{ myPermissions }, known] = await Promise.all([
    executor.execute(PosAccessDocument, { businessId: business.id }, options),
    executor.execute(PosKnownPermissionKeysDocument).catch(() => null),
  ]);
  return {
    businessId: business.id,
    businessCount: myBusinesses.length,
    access: { permissions: myPermissions, knownKeys: known && new Set(known.knownPermissionKeys) },
  };
}
