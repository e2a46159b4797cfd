import { productDepartmentsFor } from '../../../store/catalogue/readers/departments';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';

/**
 * The lines with whoever cooks them now, as far as the kitchen hasn't seen them. The office may have given a dish to others
 * since it was rung up: on the sheet of a department that is gone nobody would find it.
 */
export const withCooksOfNow = (
  db: LocalDb,
  locationId: string,
  lines: readonly WorkOrderItem[],
): readonly WorkOrderItem[] =>
  lines.map((line) => {
    if (line.status !== 'new') return line;
    const departments = productDepartmentsFor(db, locationId, line.productId);
    // A dish that has left the menu is still cooked where it was.
    const isKnown = departments.primaryDepartmentIds.length + departments.secondaryDepartmentIds.length > 0;
    return isKnown ? { ...line, ...departments } : line;
  });
