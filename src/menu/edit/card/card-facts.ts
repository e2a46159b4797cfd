import type { SimilarProductsSource } from '../../../api/operations/menu/menu-edit';
import type { SalesChannel } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';

/** Where the card works, and what is known there of the prices and products of the cloud. */
export interface CardFacts {
  db: LocalDb;
  locationId: string;
  /** The order's. */
  channel: SalesChannel;
  online: boolean;
  /** Null until it is known. */
  priceListId: string | null;
  /** Given when the price lists couldn't be read. */
  readListsAgain: (() => void) | undefined;
  /** Null until it is known, and for everything but a new product. */
  source: SimilarProductsSource | null;
  onClose(): void;
  /** The menu has changed. */
  onDone(): void;
}
