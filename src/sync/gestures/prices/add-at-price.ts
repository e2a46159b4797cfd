import type { LocalDb } from '../../../store/local-db';
import { withSigner } from '../../outbox/queue/enqueue';
import { doAddOrderItem } from '../lines/add-item';
import type { LineGesture } from '../lines/line-gesture';
import { doUpdateItemPrice } from './update-price';

/** Adds a product at a price that somebody approved; only the price goes out under that account. */
export const doAddOrderItemAtPrice = (
  db: LocalDb,
  line: LineGesture,
  priceCents: number | null,
  priceSigner: string | null,
): string =>
  db.transaction(() => {
    const itemId = doAddOrderItem(db, line);
    if (priceCents !== null && priceCents !== line.unitPriceCents) {
      withSigner(priceSigner, () => doUpdateItemPrice(db, itemId, priceCents));
    }
    return itemId;
  });
