import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { PosAddProductToCategoryDocument } from '../../../api/operations/menu/menu-edit';
import { nextPositionInCategory } from '../../../domain/catalogue/category-links';
import type { ProductSortKey } from '../../../domain/catalogue/product-order';
import { productDepartmentsFor, readDepartments } from '../../../store/catalogue/readers/departments';
import { readVatRates } from '../../../store/catalogue/readers/menus';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { catalogEditCapabilities } from '../access/edit-capabilities';
import { catalogEditDraft } from '../access/edit-draft';
import { catalogEditSigner, editGraphql } from '../access/edit-signer';
import type { MenuItemTarget } from '../access/edit-target';
import { preparationDepartments, rolesOf } from '../routing/department-roles';
import { neighbourRoles } from '../routing/neighbour-roles';
import { isLinkAlreadyGone } from '../rules/link-order';
import { SAVING } from '../rules/off-reasons';
import type { CardFacts } from './card-facts';
import { Creation } from './creation';
import { editedProduct, isItemDirty, itemSaveReason, loadedFields, type ItemFields } from './item-fields';
import { filledFields, useDefaultVat, useStoredPrice } from './item-readings';
import { saveItem } from './save-item';
import { sortCategory } from './sort-category';
import type { Removal } from './take-out';
import { useCardWork } from './use-card-work';

/** The card of one product or category, from its opening to its closing. */
export function useItemForm(target: MenuItemTarget, facts: CardFacts) {
  const { db, locationId } = useTill();
  const { channel, online, priceListId, source } = facts;
  const { capabilities, vatRates, hasKitchen } = useStored(
    (stored) => {
      const capabilities = catalogEditCapabilities(stored, locationId);
      return {
        capabilities,
        vatRates: capabilities.editVat ? readVatRates(stored, locationId) : [],
        hasKitchen: preparationDepartments(readDepartments(stored, locationId)).length > 0,
      };
    },
    [locationId, useTillAccounts().active?.userId, catalogEditSigner()],
  );

  const [roles] = useState(() => {
    const product = editedProduct(target);
    return product ? rolesOf(productDepartmentsFor(db, locationId, product.id)) : {};
  });
  const [neighbours] = useState(() =>
    target.kind === 'product-create' ? neighbourRoles(db, locationId, channel, target.categoryId) : null,
  );
  const loaded = loadedFields(target, roles);
  const [changes, change] = useState<Partial<ItemFields>>({});
  const typed = { ...loaded, ...(neighbours && { roles: neighbours }), ...changes };
  const isTicketOpen =
    target.kind === 'product-create' &&
    capabilities.editDepartment &&
    neighbours === null &&
    changes.roles === undefined &&
    hasKitchen;
  const { reading, readAgain } = useStoredPrice(target, facts);
  const defaultVat = useDefaultVat(target, facts, vatRates);
  const fields = filledFields(typed, reading, defaultVat);
  const [sent, noteSent] = useState<readonly ItemFields[]>([]);
  const before = [loaded, ...sent];

  const { work, busy, error } = useCardWork(facts);
  const [creation] = useState(() => new Creation());

  const saveFacts = {
    online,
    capabilities,
    hasVatRates: vatRates.length > 0,
    priceListId,
    reading,
    before,
    isTicketOpen,
  };
  const reason = itemSaveReason(target, fields, saveFacts);
  const storedPrice = typeof reading === 'string' ? null : reading;
  const save = async (): Promise<boolean> =>
    reason === undefined &&
    work.run({
      send: () => {
        noteSent([...sent, fields]);
        const held = { loaded, sent, priceListId, storedPrice };
        return saveItem({ target, fields, ...held, locationId, channel, capabilities, creation });
      },
      failed: 'modifica menu non riuscita',
      fallback: 'Modifica non riuscita',
    });

  const dirty = isItemDirty(target, before, typed);
  useDraft(dirty, busy ? SAVING : reason, save);

  const place = (productId: string) => {
    if (!source || !('categoryId' in target)) return;
    const { categoryId } = target;
    const position = nextPositionInCategory(source.categoryProducts, categoryId);
    void work.run({
      send: () =>
        editGraphql(PosAddProductToCategoryDocument, { input: { categoryId, locationId, productId, position } }),
      failed: 'modifica menu: aggiunta alla categoria non riuscita',
      fallback: 'Aggiunta non riuscita',
    });
  };
  const takeOut = ({ send, alreadyGone }: Removal) =>
    work.run({
      send: () => send(locationId),
      failed: 'modifica menu: rimozione non riuscita',
      fallback: 'Rimozione non riuscita',
      settledBy: (failure) => (isLinkAlreadyGone(failure) ? `${alreadyGone} Il menu si sta aggiornando.` : null),
    });
  const sortBy = (key: ProductSortKey) => {
    if (target.kind !== 'category-edit') return;
    const categoryId = target.category.id;
    void work.run({
      send: () => sortCategory(db, { locationId, channel, categoryId }, key),
      failed: 'modifica menu: ordinamento non riuscito',
      fallback: 'Ordinamento non riuscito',
    });
  };

  const { readListsAgain } = facts;
  const unreadPrice = reading === 'failed' ? { what: 'Prezzo salvato non letto.', readAgain } : null;
  return {
    fields,
    /** What is being saved stays as it was sent. */
    change: (more: Partial<ItemFields>) => {
      if (!work.state.get().busy) change((all) => ({ ...all, ...more }));
    },
    capabilities,
    vatRates,
    vatNotice: defaultVat?.notice ?? null,
    unread: readListsAgain ? { what: 'Listino non letto.', readAgain: readListsAgain } : unreadPrice,
    dirty,
    busy,
    error,
    reason,
    save,
    place,
    takeOut,
    sortBy,
  };
}

export type ItemForm = ReturnType<typeof useItemForm>;

/** Tells the panel what would be lost if the card went away now. */
export function useDraft(dirty: boolean, blocked: string | undefined, save: () => Promise<boolean>): void {
  const latest = useRef({ blocked, save });
  useLayoutEffect(() => {
    latest.current = { blocked, save };
  });
  useEffect(() => {
    catalogEditDraft.set({
      dirty,
      blockedReason: () => latest.current.blocked,
      save: () => latest.current.save(),
    });
    return () => catalogEditDraft.set(null);
  }, [dirty, blocked]);
}
