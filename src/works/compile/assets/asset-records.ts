import type { FieldWork } from '../../../domain/works/field-work';
import type { WorkGestures } from '../../data/gestures/work-gestures';
import type { Edits } from '../edits';
import { assetQuestions, assetReplies, type AssetDraft } from './asset-questions';

/**
 * The services of the work that look after an asset; null stands for none. Each has questions of its own, and the work
 * can't be closed until the asset was found and answered about for every one of them.
 */
export function servicesFor({ expectedAssets, lines }: FieldWork, assetId: string): (string | null)[] {
  const services = new Set([
    ...expectedAssets.filter((asset) => asset.assetId === assetId).map(({ workProductId }) => workProductId),
    ...lines.filter(({ assetIds }) => assetIds.includes(assetId)).map(({ id }) => id),
  ]);
  services.delete(null);
  return services.size > 0 ? [...services] : [null];
}

type Reading = Pick<Parameters<WorkGestures['recordScan']>[0], 'assetId' | 'method' | 'fix'>;

export function recordReading(gestures: WorkGestures, work: FieldWork, reading: Reading): void {
  gestures.together(() => {
    for (const workProductId of servicesFor(work, reading.assetId)) {
      gestures.recordScan({ workId: work.id, workProductId, kind: 'WORK', ...reading });
    }
  });
}

interface Asset {
  assetId: string;
  /** The work expects it; otherwise it is another customer's. */
  isExpected: boolean;
}

/** An asset that nobody expected is on the work from now on, not since its label was read: it may have been the wrong one. */
export function recordAnswers(
  gestures: WorkGestures,
  work: FieldWork,
  { assetId, isExpected }: Asset,
  edits: Edits<AssetDraft>,
): void {
  gestures.together(() => {
    if (!isExpected) recordReading(gestures, work, { assetId, method: 'MANUAL', fix: null });
    for (const workProductId of servicesFor(work, assetId)) {
      const fields = assetQuestions(work, assetId, workProductId).flatMap(({ checklist }) => checklist.fields);
      const answers = assetReplies(fields, edits);
      // Also without an answer: from then on an expected asset counts as done.
      if (!isExpected && answers.length === 0) continue;
      gestures.answerAssetChecklist({ workId: work.id, assetId, workProductId, answers });
    }
  });
}
