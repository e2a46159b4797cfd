import type { WorkOrder } from '../../store/orders/work-order';
import type { WorkOrderItem } from '../../store/orders/work-order-item';

/** A whole order with all its rows, as the cloud, the mother till or this till's own store describes it. */
export interface OrderSnapshot extends Omit<WorkOrder, 'people' | 'paidCents' | 'serverUpdatedAt' | 'localUpdatedAt'> {
  paidCents: number;
  /** The order's last change at its source. */
  updatedAt: string;
  /** When the snapshot was asked for: what was done here after that may be missing from it. */
  askedAt: string;
  items: OrderSnapshotItem[];
}

export interface OrderSnapshotItem extends Omit<
  WorkOrderItem,
  'orderId' | 'parentId' | 'vatRateBasisPoints' | 'sortIndex'
> {
  /** The row that this one modifies. */
  parentOrderItemId: string | null;
  vatRatePercent: number;
  sortOrder: number;
}
