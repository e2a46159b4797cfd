import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import type { OrderRecord } from '../records';
import { addLine } from './line';

interface AddOrderCourse {
  id: string;
  productId?: string | null;
}

export function addCourse(context: CloudContext, order: OrderRecord, { id, productId = null }: AddOrderCourse): void {
  const product = context.state.products.get(productId);
  if (productId && product?.type !== 'course_marker') throw refusal('NOT_FOUND', 'product_not_found');
  addLine(context, order, { id, type: 'course', productId, name: product?.name ?? 'Segue' });
}
