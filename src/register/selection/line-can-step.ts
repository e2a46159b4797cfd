import { isLive } from '../../domain/order-lines/order-item';
import type { WorkOrderItem } from '../../store/orders/work-order-item';

export const orderHasDiscount = (lines: readonly WorkOrderItem[]): boolean =>
  lines.some((line) => line.type === 'discount' && isLive(line));

export interface LineFacts {
  /** Whether somebody has paid for a piece of it, or may have. */
  isPaid: boolean;
  /** Whether the order has a discount. */
  discounted: boolean;
}

/** Whether the line's quantity can go up and down by one, without a word from anybody. */
export const lineCanStep = (line: WorkOrderItem, { isPaid, discounted }: LineFacts): boolean =>
  line.type === 'standard' &&
  line.parentId === null &&
  line.productId !== null &&
  line.status === 'new' &&
  !isPaid &&
  !discounted;
