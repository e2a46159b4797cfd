import { newId } from '../../../platform/random/new-id';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { withLineAsset, withServiceQuantity, type ServiceQuantity } from './copy/services-and-assets';
import type { RunGesture } from './gesture';

type GivenQuantity = Omit<ServiceQuantity, 'id' | 'replacesLineId'> & {
  workId: string;
  replacesLineId?: string | null;
};

export const serviceGestures = (run: RunGesture) => ({
  /** Answers the id of the new line. */
  setServiceQuantity({ workId, productId, quantity, name, uom, replacesLineId = null }: GivenQuantity): string {
    const id = newId();
    run(({ patch, queue }) => {
      patch(workId, (work) => withServiceQuantity(work, { id, productId, quantity, name, uom, replacesLineId }));
      const input = { id, workId, productId, quantity, quantityMode: 'manual' };
      queue(workLaneOf(workId), 'addWorkProduct', { ...(replacesLineId !== null && { replacesLineId }), input });
    });
    return id;
  },

  addProductAsset({
    workId,
    workProductId,
    assetId,
  }: {
    workId: string;
    workProductId: string;
    assetId: string;
  }): void {
    run(({ patch, queue }) => {
      patch(workId, (work) => withLineAsset(work, workProductId, assetId));
      queue(workLaneOf(workId), 'addWorkProductAsset', { input: { workProductId, assetId } });
    });
  },
});
