import { useMemo } from 'react';
import { workPermissionsFor } from '../../../accounts/access/work-menu';
import type { PermissionKey } from '../../../domain/permission-keys';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { useCatalogVersion } from '../../../ui/use-catalog-version';

/** What every page of the works needs to know of the place it is opened at. */
export interface TillWorkEnv {
  /** Of whoever is signed in, at this location. */
  permissions: readonly PermissionKey[];
  timeZone: string;
}

/** The permissions follow whoever takes over the till, and stay one list while they say the same. */
export function useTillWorkEnv(db: LocalDb, locationId: string): TillWorkEnv {
  useCatalogVersion();
  const keys = JSON.stringify(workPermissionsFor(readPermissions(db, locationId)));
  const permissions = useMemo(() => JSON.parse(keys) as readonly PermissionKey[], [keys]);
  return { permissions, timeZone: readLocationTimeZone(db, locationId) };
}
