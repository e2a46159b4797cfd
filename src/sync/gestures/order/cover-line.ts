import { orderItemVatRateToBasisPoints } from '../../../domain/money/vat-basis-points';
import { isLive } from '../../../domain/order-lines/order-item';
import { newId } from '../../../platform/random/new-id';
import { productDepartmentsFor } from '../../../store/catalogue/readers/departments';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import type { OnOrder } from '../../outbox/commands/order-commands';
import { newLine } from '../lines/new-line';

/** The product that the location charges for each guest. */
export interface CoverProduct {
  productId: string;
  name: string;
  unitPriceCents: number;
  vatRatePercent: number;
}

export const isLiveCover = (line: WorkOrderItem) => line.type === 'cover' && isLive(line);

/** The line that counts the guests; it stays when nobody is left. */
export const liveCoverOf = (lines: readonly WorkOrderItem[]): WorkOrderItem | null =>
  lines.find((line) => line.parentId === null && isLiveCover(line)) ?? null;

export const newCoverLine = (
  db: LocalDb,
  { orderId, locationId }: OnOrder,
  cover: CoverProduct,
  people: number,
): WorkOrderItem =>
  newLine({
    id: newId(),
    orderId,
    type: 'cover',
    productId: cover.productId,
    name: cover.name,
    unitPriceCents: cover.unitPriceCents,
    quantity: people,
    vatRateBasisPoints: orderItemVatRateToBasisPoints(cover.vatRatePercent),
    sortIndex: 0,
    ...productDepartmentsFor(db, locationId, cover.productId),
  });
