import { type PosChannel, TILL_CHANNEL } from '../../../store/catalogue/kinds';
import { readProducts } from '../../../store/catalogue/readers/products';
import type { CatalogProduct } from '../../../store/catalogue/records';
import type { RegisterPage } from '../register-page';

export const NOT_IN_CATALOGUE = 'Questo prodotto non è più nel catalogo di questa cassa.';

/** What the order's channel sells (the room, takeaway, delivery), each product at its price there. */
export function channelProducts({ db, locationId, state }: RegisterPage): readonly CatalogProduct[] {
  if (locationId === null) return [];
  const channel = (state.snapshot.order?.channel ?? TILL_CHANNEL) as PosChannel;
  return readProducts(db, locationId, channel);
}

export const channelProduct = (page: RegisterPage, productId: string): CatalogProduct | undefined =>
  channelProducts(page).find(({ id }) => id === productId);
