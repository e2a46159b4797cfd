import { authorize } from '../../../accounts/authorize/authorize';
import type { LocalDb } from '../../../store/local-db';
import {
  catalogEditCapabilities,
  editModeEntry,
  editTargetFor,
  EDIT_MODE_OFFLINE_TEXT,
} from '../access/edit-capabilities';
import { setCatalogEditSigner } from '../access/edit-signer';
import type { CatalogEditTarget } from '../access/edit-target';
import type { MenuEditSession } from './menu-edit-session';

interface MenuFacts {
  db: LocalDb;
  locationId: string;
  online: boolean;
  session: MenuEditSession;
}

/** Lets whoever may change the menu begin with what they pressed; anybody else needs a manager first. */
export async function startMenuEdit(
  { db, locationId, online, session }: MenuFacts,
  target: CatalogEditTarget | null,
): Promise<void> {
  if (!online) return session.tell({ title: 'Modifica del menu', message: EDIT_MODE_OFFLINE_TEXT });
  if (!editModeEntry(catalogEditCapabilities(db, locationId), online)) {
    const signer = await authorize({ gesture: 'quickEdit', locationId });
    // The menu may be gone by now, and an approval without it would have no end.
    if (signer === null || !session.isShown) return;
    setCatalogEditSigner(signer);
  }
  session.begin(editTargetFor(catalogEditCapabilities(db, locationId), target), target);
}
