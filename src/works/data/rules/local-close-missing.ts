import { CLOSE_MISSING_KEYS, type CloseMissingKey } from '../../../domain/works/close-missing';
import type { FieldWork } from '../../../domain/works/field-work';
import { assetProgress, doneAssetIds } from '../assets/done-assets';

/** What still keeps the work from being closed, as far as this device can tell. A task only has questions. */
export function localCloseMissing(work: FieldWork, { customerLite = false }: { customerLite?: boolean } = {}) {
  const isTask = work.kind === 'TASK';
  const missing: Record<CloseMissingKey, boolean> = {
    customer: !isTask && (work.customerId === null || customerLite),
    answers: hasOpenQuestions(work) || assetProgress(work.expectedAssets, doneAssetIds(work)).missing.length > 0,
    hours: !isTask && work.segments.length === 0,
    notes: !isTask && work.checklists.length === 0 && !work.performedWork?.trim() && work.notes.length === 0,
  };
  return CLOSE_MISSING_KEYS.filter((key) => missing[key]);
}

const hasOpenQuestions = ({ checklists }: FieldWork): boolean =>
  checklists
    .filter(({ perAsset }) => !perAsset)
    .some(({ checklist }) => checklist.fields.some(({ required, answer }) => required && !answer));
