import type { SalesChannel } from '../../api/schema-enums';
import type { RegisterButtonConfig, RegisterPrebillMode } from '../../domain/register/layout/buttons';
import type { LocalDb } from '../../store/local-db';

/** With what the checkout opens: the method of the pressed button, or an invoice. */
export interface CheckoutOpened {
  /** The order to charge, whatever comes to the front meanwhile. */
  orderId: string;
  /** Null for the whole checkout. */
  quick: 'card' | 'cash' | null;
  invoice?: { customerId: string | null };
  /** The print settings of the pressed button. */
  print?: RegisterButtonConfig['print'];
}

/** A sentence that the operator asked for, or has to know. */
export interface Explanation {
  title: string;
  body: string;
}

export interface RegisterDialogsProps {
  db: LocalDb;
  orderId: string;
  locationId: string;
  channel: SalesChannel;
  /** Why nothing can be written on the order; absent when it can. */
  writeReason?: string;
  totalCents: number;
  online: boolean;
  wide: boolean;

  courseOpen: boolean;
  onCourseDismiss(): void;
  onSendCourse(courseItemId: string): void;

  checkoutOpened: CheckoutOpened | null;
  /** Grows with every opening of the checkout, so that none goes on with what the last one left. */
  openingId: number;
  prebillMode?: RegisterPrebillMode;
  onCheckoutClose(): void;

  prebillDiscardAsked: boolean;
  onPrebillDiscardDismiss(): void;
  /** The account that has approved it already, if any. */
  onPrebillDiscard(signer: string | null): void;

  explained: Explanation | null;
  onExplainedDismiss(): void;

  onChanged(): void;
}
