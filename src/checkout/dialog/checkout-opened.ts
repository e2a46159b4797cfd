import type { RegisterButtonConfig } from '../../domain/register/layout/buttons';

/** What somebody wants to charge, and how. */
export interface CheckoutOpened {
  /** The order to charge, whatever comes to the front meanwhile. */
  orderId: string;
  /** The method of the pressed button; null opens the whole checkout. */
  quick: 'card' | 'cash' | null;
  invoice?: { customerId: string | null };
  /** The print settings of the pressed button. */
  print?: RegisterButtonConfig['print'];
}
