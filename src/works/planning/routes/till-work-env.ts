import { useMemo } from 'react';
import { workPermissionsFor } from '../../../accounts/access/work-menu';
import type { PermissionKey } from '../../../domain/permission-keys';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { useStored } from '../../../ui/use-stored';
import { useTill } from '../../../ui/navigation/till';

/** What every page of the works needs to know of the place it is opened at. */
export interface TillWorkEnv {
  /** Of whoever is signed in, at this location. */
  permissions: readonly PermissionKey[];
  timeZone: string;
}

/** The permissions follow whoever takes over the till, and stay one list while they say the same. */
export function useTillWorkEnv(): TillWorkEnv {
  const { locationId } = useTill();
  const keys = useStored((db) => JSON.stringify(workPermissionsFor(readPermissions(db, locationId))), [locationId]);
  const permissions = useMemo(() => JSON.parse(keys) as readonly PermissionKey[], [keys]);
  return { permissions, timeZone: useStored((db) => readLocationTimeZone(db, locationId), [locationId]) };
}
