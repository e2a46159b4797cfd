import type { PosChannel } from '../../../store/catalogue/kinds';
import { TILL_CHANNEL } from '../../../store/catalogue/kinds';
import { readProducts } from '../../../store/catalogue/readers/products';
import type { CatalogProduct } from '../../../store/catalogue/records';
import type { RegisterPage } from '../register-page';

export const NOT_IN_CATALOGUE = 'Questo prodotto non è più nel catalogo di questa cassa.';

/** The product as the channel of the order in front sells it. */
export function findProduct({ db, locationId, state }: RegisterPage, productId: string): CatalogProduct | undefined {
  if (locationId === null) return undefined;
  const channel = (state.snapshot.order?.channel ?? TILL_CHANNEL) as PosChannel;
  return readProducts(db, locationId, channel).find(({ id }) => id === productId);
}
