import { canUseWork } from '../../../accounts/access/work-menu';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';

/** The works on a device may be those of a colleague who used it before. */
export const mayUseWorks = (db: LocalDb, locationId: string): boolean =>
  canUseWork({ permissions: readPermissions(db, locationId), knownKeys: null });
