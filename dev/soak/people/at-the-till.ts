import type { CheckoutServices } from '../../../src/checkout/services/checkout-services';
import type { LocalDb } from '../../../src/store/local-db';
import type { WorkOrder } from '../../../src/store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../../src/store/orders/work-order-item';
import { withSigner } from '../../../src/sync/outbox/queue/enqueue';
import type { Dice } from '../clockwork/dice';

/** Somebody at a till. */
export interface AtTheTill {
  db: LocalDb;
  dice: Dice;
  checkout(): CheckoutServices;
  /** The tables that they look after. */
  tables: readonly string[];
  /** Who approves what they may not do alone; null for whoever may do everything. */
  manager: string | null;
  /** A guest's card went through while they were at another order. */
  onLateChange?(orderId: string): void;
}

/** Somebody who has an order in front of them. */
export interface WithOrder extends AtTheTill {
  order: WorkOrder;
}

export const approved = <Result>({ manager }: AtTheTill, gesture: () => Result): Result => withSigner(manager, gesture);

/** The lines that they see. */
export const linesOf = ({ db, order }: WithOrder): WorkOrderItem[] =>
  readItems(db, order.id).filter(({ status }) => status !== 'deleted');
