import type { RefObject } from 'react';
import type { SalesChannel } from '../../api/schema-enums';
import type { LocalDb } from '../../store/local-db';

/** What the panel about the whole order shows and offers, beyond its lines. */
export interface OrderPanelInfo {
  tableName: string | null;
  hasTable: boolean;
  channel: SalesChannel;
  displayNumber: string | null;
  /** When the cloud last confirmed the order. */
  readLastSyncedAt(): string | null;
  wedged: boolean;
  wedgedRule: string | null;
  /** The app bar shows place, number and trouble already. */
  inBar: boolean;
  /** Holds the function that opens the panel, while there is one: the heading of the app bar calls it. */
  panelRef: RefObject<(() => void) | null>;
  /** These two only for an operator who may write. */
  onChangeTable?: () => void;
  customer?: OrderCustomer;
}

/** Whoever eats here and is known to the business. */
export interface OrderCustomer {
  db: LocalDb;
  locationId: string;
  orderId: string;
  customerId: string | null;
  onChanged(): void;
}
