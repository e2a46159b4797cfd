import type { LocalDb } from '../../../store/local-db';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import { DISCOUNT_NAME } from '../../../sync/gestures/discounts/apply-discount';
import { ruleText } from '../../../sync/refusals/rule-text';
import { liveTopLevelRows, removalRule } from './remove-order-rows';

/** Nobody knows whether the guest has them back once the discount is off. */
export const CHECK_LOYALTY =
  'Lo sconto viene da punti o da un coupon del cliente: dopo controllali, possono non tornare da soli.';

export const isForLoyalty = ({ type, name }: WorkOrderItem): boolean => type === 'discount' && name !== DISCOUNT_NAME;

/** What emptying the order takes off, and why that is nothing when it is. */
export function clearableRows(db: LocalDb, orderId: string): { rows: readonly WorkOrderItem[]; reason: string | null } {
  const lines = liveTopLevelRows(db, orderId);
  const rows = lines.filter((line) => removalRule(db, line) === null);
  if (rows.length > 0) return { rows, reason: null };
  return { rows, reason: lines[0] ? ruleText(removalRule(db, lines[0])) : 'L’ordine è già vuoto.' };
}
