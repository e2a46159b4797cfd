import type { CloudContext } from '../../context';
import { refuseOrder } from '../order';
import type { OrderRecord } from '../records';
import { addLine, requireQuantity } from './line';
import { putModifiers } from './modifiers';
import { placeInCourse } from './places';
import { isRateAt, soldProduct, type TypedAtTill } from './sold-product';

interface AddOrderItem extends TypedAtTill {
  id: string;
  productId: string;
  quantity: number;
  courseItemId?: string | null;
  modifierOptionIds: string[];
}

export function addItem(context: CloudContext, order: OrderRecord, input: AddOrderItem): void {
  const { product, ...sold } = soldProduct(context, order, input.productId, input);
  const quantity = requireQuantity(input.quantity);
  const line = addLine(context, order, { id: input.id, type: 'standard', productId: product.id, quantity, ...sold });
  putModifiers(context, order, line, input.modifierOptionIds);
  if (input.courseItemId) placeInCourse(context.state, line, input.courseItemId);
}

interface AddFreeOrderItem {
  id: string;
  name: string;
  unitPriceCents: number;
  vatRate: number;
  quantity: number;
  note?: string | null;
}

export function addFreeItem(context: CloudContext, order: OrderRecord, input: AddFreeOrderItem): void {
  const { id, name, unitPriceCents, vatRate: vatBasisPoints, note = null } = input;
  if (!name.trim()) throw refuseOrder('free_item_name_required');
  if (unitPriceCents < 0) throw refuseOrder('free_item_price_invalid');
  if (!isRateAt(context, order, vatBasisPoints)) throw refuseOrder('free_item_vat_rate_invalid');
  const quantity = requireQuantity(input.quantity);
  addLine(context, order, { id, type: 'free', name, unitPriceCents, vatBasisPoints, quantity, note });
}
