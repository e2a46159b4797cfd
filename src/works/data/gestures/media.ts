import { newId } from '../../../platform/random/new-id';
import { mediaLaneOf, workLaneOf } from '../../../sync/outbox/lanes';
import { mediaPlaceholder } from '../media/placeholder';
import { addFieldMedia, type FieldMedia, type FieldMediaType } from '../store/field-media';
import { withSignerName } from './copy/notes-and-status';
import type { GestureSetting, RunGesture } from './gesture';

type CapturedMedia = Omit<FieldMedia, 'id' | 'key' | 'assetType'> & { assetType: FieldMediaType };

export const mediaGestures = (run: RunGesture, { db, locationId, businessId }: GestureSetting) => ({
  /** Has a file uploaded; answers the id by which an answer or a signature names it. */
  attachMedia(media: CapturedMedia): string {
    const mediaId = newId();
    run(({ at, queue }) => {
      addFieldMedia(db, locationId, { id: mediaId, ...media }, at);
      // Files are the business's, not the location's.
      queue(mediaLaneOf(mediaId), 'uploadWorkMedia', { locationId: undefined, mediaId, businessId });
    });
    return mediaId;
  },

  setSignature({ workId, signerName, mediaId }: { workId: string; signerName: string; mediaId?: string }): void {
    run(({ patch, queue }) => {
      patch(workId, (work) => withSignerName(work, signerName));
      const input = { workId, signerName, signatureKey: mediaId && mediaPlaceholder(mediaId) };
      queue(workLaneOf(workId), 'setWorkSignature', { input }, mediaId && mediaLaneOf(mediaId));
    });
  },
});
