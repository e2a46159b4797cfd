import type { PosChannel } from '../../../store/catalogue/kinds';
import { TILL_CHANNEL } from '../../../store/catalogue/kinds';
import { readProducts } from '../../../store/catalogue/readers/products';
import type { CatalogProduct } from '../../../store/catalogue/records';
import type { RegisterPage } from '../register-page';

export const NOT_IN_CATALOGUE = 'Questo prodotto non è più nel catalogo di questa cassa.';

/** What the channel of the order in front sells. */
export function productsOnSale({ db, locationId, state }: RegisterPage): readonly CatalogProduct[] {
  if (locationId === null) return [];
  const channel = (state.snapshot.order?.channel ?? TILL_CHANNEL) as PosChannel;
  return readProducts(db, locationId, channel);
}

/** The product as that channel sells it. */
export const findProduct = (page: RegisterPage, productId: string): CatalogProduct | undefined =>
  productsOnSale(page).find(({ id }) => id === productId);
