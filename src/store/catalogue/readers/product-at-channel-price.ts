import type { LocalDb } from '../../local-db';
import type { PosChannel } from '../kinds';
import type { CatalogProduct } from '../records';
import { readProducts } from './products';

/** The product as the channel of the order sells it: price, VAT and options may differ between room and takeaway. */
export const productAtChannelPrice = (
  db: LocalDb,
  { locationId, channel }: { locationId: string; channel: string },
  productId: string | null,
): CatalogProduct | undefined => readProducts(db, locationId, channel as PosChannel).find(({ id }) => id === productId);
