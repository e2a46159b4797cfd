import type { PermissionKey } from '../../domain/permission-keys';
import { tillGateKey } from '../../store/permissions/till-gate';
import type { AccessRecord, BusinessAccess } from './business-access';
import { TILL_MENU_PERMISSIONS } from './side-menu-voices';

export const TILL_KEYS: readonly PermissionKey[] = ['device.read', 'order.read', 'order.write'];

const { floor, counter, takeaway, delivery, orders } = TILL_MENU_PERMISSIONS;
/** A till with none of these doors open has nothing to do. */
const TILL_ENTRIES = [floor, counter, takeaway, delivery, orders];

export const hasTill = ({ permissions }: AccessRecord): boolean => TILL_KEYS.every((key) => permissions.includes(key));

export const canUseTill = (access: AccessRecord): boolean =>
  hasTill(access) && TILL_ENTRIES.some((key) => access.permissions.includes(tillGateKey(key, access.knownKeys)));

/** The same question with what the user may do at one location. */
export const tillUsableAt = ({ knownKeys }: AccessRecord, permissions: readonly PermissionKey[]): boolean =>
  canUseTill({ permissions, knownKeys });

export const sameAccess = (a: AccessRecord, b: AccessRecord): boolean =>
  JSON.stringify([...a.permissions].sort()) === JSON.stringify([...b.permissions].sort());

/** To the choice of business, location and till, or straight into the app without one. */
export const firstPhaseAfterLogin = ({ access, businessCount }: BusinessAccess): 'session' | 'app' =>
  canUseTill(access) || businessCount > 1 ? 'session' : 'app';
