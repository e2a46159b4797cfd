import type { ProductEditTarget } from '../access/edit-target';
import type { CardFacts } from './card-facts';
import { isInCategory } from './similar-to';

/** Why a product that exists already can't join the category. */
export function placeReason(
  { product, categoryId }: ProductEditTarget,
  { online, source }: Pick<CardFacts, 'online' | 'source'>,
  busy: boolean,
  mayPlace: boolean,
): string | undefined {
  if (busy) return 'Operazione in corso';
  if (!online) return 'Serve la rete';
  if (!mayPlace) return 'Non hai il permesso di modificare il menù';
  if (!source) return 'Elenco dei prodotti non ancora letto';
  return isInCategory(source, categoryId, product.id) ? 'Già in questa categoria' : undefined;
}
