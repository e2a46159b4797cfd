import type { LocalDb } from '../../store/local-db';
import type { CheckoutPrinting } from './checkout-printing';

/** What the checkout services are built with. */
export interface CheckoutTill {
  db: LocalDb;
  locationId: string;
  /** The till has reached the cloud lately. */
  online: boolean;
  printing: CheckoutPrinting;
  openCashDrawer(): void;
  now(): Date;
}
