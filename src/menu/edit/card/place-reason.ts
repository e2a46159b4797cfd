import type { ProductEditTarget } from '../access/edit-target';
import { AT_WORK, OFFLINE, PRODUCTS_UNREAD } from '../rules/off-reasons';
import type { CardFacts } from './card-facts';
import { isInCategory } from './similar-to';

/** Why a product that exists already can't join the category. */
export function placeReason(
  { product, categoryId }: ProductEditTarget,
  { online, source }: Pick<CardFacts, 'online' | 'source'>,
  busy: boolean,
  mayPlace: boolean,
): string | undefined {
  if (busy) return AT_WORK;
  if (!online) return OFFLINE;
  if (!mayPlace) return 'Non hai il permesso di modificare il menù';
  if (!source) return PRODUCTS_UNREAD;
  return isInCategory(source, categoryId, product.id) ? 'Già in questa categoria' : undefined;
}
