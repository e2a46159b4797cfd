import type { SimilarProductsSource } from '../../../api/operations/menu/menu-edit';
import type { SalesChannel } from '../../../api/schema-enums';

/** What is known there of the prices and products of the cloud. */
export interface CardFacts {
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
