import type { PermissionKey } from '../../../domain/permission-keys';
import type { LocalDb } from '../../../store/local-db';
import { hasPermissionFor } from '../../../store/permissions/account-permissions';
import { hasPermission } from '../../../store/permissions/active-permissions';
import { asLocationId } from '../../../store/permissions/ids';
import { catalogEditSigner } from './edit-signer';
import type { CatalogEditTarget } from './edit-target';

export const EDIT_MODE_OFFLINE_TEXT = 'Serve la rete per modificare il menu';

interface EditPermissions {
  quickEdit: boolean;
  write: boolean;
  device: boolean;
}

export type EditCapabilities = ReturnType<typeof editCapabilities>;

export const editCapabilities = ({ quickEdit, write, device }: EditPermissions) => ({
  /** Without a manager's approval. */
  enterEditMode: quickEdit || write,
  editProduct: quickEdit,
  editCategory: quickEdit,
  createCategory: write,
  reorderProducts: quickEdit || write,
  reorderCategories: write,
  removeProduct: quickEdit || write,
  removeCategory: write,
  editVat: write,
  editDepartment: device,
});

/** What may be changed now, by whoever is at work or approved it. */
export function catalogEditCapabilities(db: LocalDb, locationId: string): EditCapabilities {
  const signer = catalogEditSigner();
  const may = (key: PermissionKey) =>
    signer ? hasPermissionFor(db, asLocationId(locationId), signer, key) : hasPermission(db, locationId, key);
  return editCapabilities({ quickEdit: may('menu.quickEdit'), write: may('menu.write'), device: may('device.write') });
}

/** Null when somebody else has to approve it. */
export function editModeEntry({ enterEditMode }: EditCapabilities, online: boolean): 'enter' | 'offline' | null {
  if (!enterEditMode) return null;
  return online ? 'enter' : 'offline';
}

export function editTargetFor(
  { editProduct, editCategory }: EditCapabilities,
  target: CatalogEditTarget | null,
): CatalogEditTarget | null {
  const refused =
    (target?.kind === 'product-edit' && !editProduct) || (target?.kind === 'category-edit' && !editCategory);
  return refused ? null : target;
}
