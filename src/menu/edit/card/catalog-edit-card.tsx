import { useState } from 'react';
import {
  PosLocationSalesChannelsDocument,
  PosSimilarProductsSourceDocument,
} from '../../../api/operations/menu/menu-edit';
import { log } from '../../../platform/log';
import type { PosChannel } from '../../../store/catalogue/kinds';
import { readCategoriesOfMenu } from '../../../store/catalogue/readers/menus';
import { productAtChannelPrice } from '../../../store/catalogue/readers/product-at-channel-price';
import type { LocalDb } from '../../../store/local-db';
import { useTill } from '../../../ui/navigation/till';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useStored } from '../../../ui/use-stored';
import { editGraphql } from '../access/edit-signer';
import type { CatalogEditTarget, MenuItemTarget, ProductCreateTarget, ProductEditTarget } from '../access/edit-target';
import { useIdOf } from '../access/use-id-of';
import { ModifierGroupEditor } from '../modifiers/modifier-group-editor';
import type { RouteItems } from '../routing/ticket-preview';
import { priceListIdOf } from '../rules/prices';
import { catalogProductFromOnline } from '../rules/similar-candidates';
import type { CardFacts } from './card-facts';
import { EmptyCard } from './card-frame';
import type { SimilarProduct } from './fields/similar-products';
import { ItemCard } from './item-card';
import { hasEditablePrice } from './item-fields';

export interface CatalogEditCardProps extends Omit<CardFacts, 'priceListId' | 'readListsAgain' | 'source'> {
  target: CatalogEditTarget | null;
  /** A window over a narrow register, instead of a card beside the menu. */
  dialog?: boolean;
  section?: 'products' | 'modifiers';
  routeItems: RouteItems;
}

const EMPTY = {
  products: 'Tocca un prodotto per modificarlo',
  modifiers: 'Tocca un gruppo per modificarlo',
};

/** Where one thing of the menu is changed, while the menu itself stays in sight. */
export function CatalogEditCard({ target, dialog = false, section = 'products', ...card }: CatalogEditCardProps) {
  const { online, onClose, onDone } = card;
  if (target?.kind === 'modifier-group') {
    return <ModifierGroupEditor {...{ target, dialog, online, onClose, onDone }} />;
  }
  if (target === null && !dialog) return <EmptyCard text={EMPTY[section]} />;
  return <ItemOfMenu {...card} target={target} dialog={dialog} />;
}

type ItemOfMenuProps = Omit<CatalogEditCardProps, 'target' | 'dialog'> & {
  target: MenuItemTarget | null;
  dialog: boolean;
};

/** Every target has a card of its own: nothing typed or read for one may show on the next. */
function ItemOfMenu({ target, ...card }: ItemOfMenuProps) {
  const { locationId } = useTill();
  const { channel, online } = card;
  const [similar, openSimilar] = useState<{ from: MenuItemTarget; target: ProductEditTarget } | null>(null);
  const opened = similar && similar.from === target ? similar.target : target;
  const targetId = useIdOf(target);
  const openedId = useIdOf(opened);
  const current = useStored(
    (db) => opened && asOnTheMenu(db, locationId, channel as PosChannel, opened),
    [locationId, channel, opened],
  );

  const hasPrice = current !== null && hasEditablePrice(current);
  const lists = useRemoteQuery(online && hasPrice ? locationId : null, async () => {
    const answer = editGraphql(PosLocationSalesChannelsDocument, { locationId });
    answer.catch((error: unknown) => log.warn('modifica menu: canali non letti', error));
    return (await answer).locationSalesChannels;
  });
  const isNew = target?.kind === 'product-create';
  const source = useRemoteQuery(online && isNew ? `${locationId} ${targetId}` : null, () => {
    const answer = editGraphql(PosSimilarProductsSourceDocument, { locationId });
    answer.catch((error: unknown) => log.info('modifica menu: prodotti simili non letti', error));
    return answer;
  });
  if (!current) return null;
  return (
    <ItemCard
      key={openedId}
      {...card}
      target={current}
      priceListId={lists.state.status === 'ready' ? priceListIdOf(lists.state.data, channel) : null}
      readListsAgain={lists.state.status === 'error' ? () => void lists.refetch() : undefined}
      source={isNew && source.state.status === 'ready' ? source.state.data : null}
      onOpenSimilar={(found) => openSimilar({ from: target!, target: asEdited(target as ProductCreateTarget, found) })}
    />
  );
}

/** As this till has it by now: saved as it was when it was opened, it would undo what a colleague has changed since. */
function asOnTheMenu(db: LocalDb, locationId: string, channel: PosChannel, target: MenuItemTarget): MenuItemTarget {
  if (target.kind === 'product-edit') {
    const product = productAtChannelPrice(db, { locationId, channel }, target.product.id);
    return product ? { ...target, product } : target;
  }
  if (target.kind === 'category-edit') {
    const { menuId } = target;
    const category = readCategoriesOfMenu(db, locationId, menuId, channel).find(({ id }) => id === target.category.id);
    return category ? { ...target, category } : target;
  }
  return target;
}

const asEdited = (
  { categoryId, categoryName }: ProductCreateTarget,
  { product, price }: SimilarProduct,
): ProductEditTarget => ({
  kind: 'product-edit',
  product: catalogProductFromOnline(product, price),
  categoryId,
  categoryName,
  linkedHere: false,
});
