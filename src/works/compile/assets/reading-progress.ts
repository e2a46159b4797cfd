import type { FieldWork } from '../../../domain/works/field-work';
import { allAssetsDoneText, assetProgress, assetStates, unsignedAssetsText } from '../../data/assets/done-assets';
import { isAnsweredHere } from './asset-questions';

interface ReadingProgress {
  done: number;
  expected: number;
  /** The assets about which there is nothing more to do on this phone. */
  through: ReadonlySet<string>;
  /** What the others are called. */
  left: string[];
  /** What those are called that only wait for a signature. */
  unsigned: string[];
}

/** `saved` are the assets whose page was saved in this visit. */
export function readingProgress(work: FieldWork, saved: ReadonlySet<string>): ReadingProgress {
  const states = assetStates(work);
  const idsIn = (...wanted: string[]) =>
    new Set([...states].filter(([, state]) => wanted.includes(state)).map(([assetId]) => assetId));
  // Read, and left without a word: whoever reads it again can still say what nobody has to.
  const isTold = (assetId: string) => saved.has(assetId) || !isAskedAbout(work, assetId);
  const through = new Set([...idsIn('done', 'unsigned')].filter(isTold));
  const { expectedAssets } = work;
  const { done, expected } = assetProgress(expectedAssets, idsIn('done'));
  const unsigned = idsIn('unsigned');
  return {
    done,
    expected,
    through,
    left: assetProgress(expectedAssets, through).missing,
    unsigned: expectedAssets.filter(({ assetId }) => unsigned.has(assetId)).map(({ code, assetId }) => code ?? assetId),
  };
}

/** Whether there are questions about the asset, and none of them has an answer. */
function isAskedAbout({ checklists, assetChecklists, expectedAssets }: FieldWork, assetId: string): boolean {
  if (assetChecklists.some((entry) => entry.assetId === assetId)) return false;
  const services = expectedAssets.filter((asset) => asset.assetId === assetId).map((asset) => asset.workProductId);
  return checklists
    .filter(({ perAsset, workProductIds }) => perAsset && workProductIds.some((id) => services.includes(id)))
    .some(({ checklist }) => checklist.fields.some(isAnsweredHere));
}

/** What to do next with the scanner in hand. */
export function readingText(
  { expected, left, unsigned }: ReadingProgress,
  hasSaved: boolean,
  stepNumber: number,
  stepCount: number,
): string {
  if (expected > 0 && left.length === 0) {
    return unsigned.length > 0 ? unsignedAssetsText(unsigned) : allAssetsDoneText(stepNumber, stepCount);
  }
  return hasSaved && left.length > 0
    ? `Mancano ${left.join(', ')}`
    : 'Inquadra il codice del bene. Si legge da solo, senza premere niente.';
}
