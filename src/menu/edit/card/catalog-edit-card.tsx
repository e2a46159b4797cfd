import { useState } from 'react';
import {
  PosLocationSalesChannelsDocument,
  PosSimilarProductsSourceDocument,
} from '../../../api/operations/menu/menu-edit';
import { log } from '../../../platform/log';
import type { PosChannel } from '../../../store/catalogue/kinds';
import { readProducts } from '../../../store/catalogue/readers/products';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useCatalogVersion } from '../../../ui/use-catalog-version';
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

export interface CatalogEditCardProps extends Omit<CardFacts, 'priceListId' | 'source'> {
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
  useCatalogVersion();
  const { locationId, online, onClose, onDone } = card;
  if (target?.kind === 'modifier-group') {
    return <ModifierGroupEditor {...{ target, dialog, locationId, online, onClose, onDone }} />;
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
  const { db, locationId, channel, online } = card;
  const [similar, openSimilar] = useState<{ from: MenuItemTarget; target: ProductEditTarget } | null>(null);
  const current = similar && similar.from === target ? similar.target : target;
  const targetId = useIdOf(target);
  const currentId = useIdOf(current);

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
      key={currentId}
      {...card}
      target={current}
      priceListId={lists.state.status === 'ready' ? priceListIdOf(lists.state.data, channel) : null}
      source={isNew && source.state.status === 'ready' ? source.state.data : null}
      onOpenSimilar={(found) => {
        const known = readProducts(db, locationId, channel as PosChannel).find(({ id }) => id === found.product.id);
        openSimilar({ from: target!, target: asEdited(target as ProductCreateTarget, found, known) });
      }}
    />
  );
}

const asEdited = (
  { categoryId, categoryName }: ProductCreateTarget,
  { product, price }: SimilarProduct,
  known: ProductEditTarget['product'] | undefined,
): ProductEditTarget => ({
  kind: 'product-edit',
  product: known ?? catalogProductFromOnline(product, price),
  categoryId,
  categoryName,
  linkedHere: false,
});
