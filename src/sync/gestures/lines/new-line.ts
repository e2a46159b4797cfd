import type { WorkOrderItem } from '../../../store/orders/work-order-item';

type LineFacts =
  | 'id'
  | 'orderId'
  | 'type'
  | 'name'
  | 'unitPriceCents'
  | 'quantity'
  | 'vatRateBasisPoints'
  | 'sortIndex';

/** A line as it starts. Without departments no kitchen prepares it, such as a discount or a course marker. */
export const newLine = (facts: Pick<WorkOrderItem, LineFacts> & Partial<WorkOrderItem>): WorkOrderItem => ({
  parentId: null,
  status: 'new',
  productId: null,
  note: null,
  coursePrintedAt: null,
  primaryDepartmentIds: [],
  secondaryDepartmentIds: [],
  ...facts,
});
