import { newId } from '../../../platform/random/new-id';
import { mediaLaneOf, workLaneOf } from '../../../sync/outbox/lanes';
import { isMediaPlaceholder } from '../media/placeholder';
import { withAssetChecklistAnswers, withChecklistAnswers, type FieldReply } from './copy/checklists';
import type { RunGesture } from './gesture';

interface AssetReplies {
  workId: string;
  assetId: string;
  workProductId?: string | null;
  answers: readonly FieldReply[];
}

export const answerGestures = (run: RunGesture) => ({
  answerChecklist({ workId, answers }: { workId: string; answers: readonly FieldReply[] }): void {
    run(({ patch, queue }) => {
      patch(workId, (work) => withChecklistAnswers(work, answers));
      for (const batch of answerBatches(answers)) {
        const input = { workId, answers: batch.answers };
        queue(workLaneOf(workId), 'answerWorkChecklist', { input }, batch.waitsForLane);
      }
    });
  },

  /** Answers the id of what was answered about the asset. */
  answerAssetChecklist({ workId, assetId, workProductId = null, answers }: AssetReplies): string {
    const id = newId();
    run(({ patch, queue }) => {
      patch(workId, (work) => withAssetChecklistAnswers(work, { assetId, workProductId, answers }));
      for (const [place, batch] of answerBatches(answers).entries()) {
        const input = {
          id: place === 0 ? id : undefined,
          workId,
          assetId,
          workProductId: workProductId ?? undefined,
          answers: batch.answers,
        };
        queue(workLaneOf(workId), 'answerWorkAssetChecklist', { input }, batch.waitsForLane);
      }
    });
    return id;
  },
});

interface AnswerBatch {
  answers: FieldReply[];
  waitsForLane: string | null;
}

/** What needs no upload goes at once, in one command. Each answer with new photos waits for them on its own. */
function answerBatches(answers: readonly FieldReply[]): AnswerBatch[] {
  const replies = answers.map(({ fieldId, value }) => ({ fieldId, value }));
  const plain = replies.filter((reply) => firstMediaOf(reply) === undefined);
  const withMedia = replies.flatMap((reply) => {
    const mediaId = firstMediaOf(reply);
    return mediaId === undefined ? [] : [{ answers: [reply], waitsForLane: mediaLaneOf(mediaId) }];
  });
  return plain.length > 0 ? [{ answers: plain, waitsForLane: null }, ...withMedia] : withMedia;
}

const firstMediaOf = ({ value }: FieldReply): string | undefined =>
  (Array.isArray(value) ? value : [value]).find(isMediaPlaceholder)?.$media;
