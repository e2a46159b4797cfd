import { workMenuOf } from '../../../accounts/access/work-menu';
import type { WorkMenu } from '../../../accounts/access/work-menu';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { useCatalogVersion } from '../../../ui/use-catalog-version';

/** The field work that whoever is at this till may see. It follows them, also without the network. */
export function useTillWork(db: LocalDb, locationId: string): WorkMenu {
  useCatalogVersion();
  return workMenuOf({ permissions: readPermissions(db, locationId), knownKeys: null });
}
