import type { FieldExpectedAsset, FieldWork } from '../../../domain/works/field-work';

/** How far somebody has come with an asset. Signatures that a checklist asks for are given on the web. */
const ASSET_STATES = ['unread', 'unanswered', 'unsigned', 'done'] as const;
type AssetState = (typeof ASSET_STATES)[number];

/**
 * As the cloud sees the expected assets when the work is closed: each has to be read, and answered about for the
 * services that look after it. One that belongs to no service only has to be read.
 */
export function assetStates(work: FieldWork): Map<string, AssetState> {
  const states = new Map<string, AssetState>();
  for (const asset of work.expectedAssets) {
    const state = stateOf(work, asset);
    const other = states.get(asset.assetId) ?? state;
    states.set(asset.assetId, ASSET_STATES.indexOf(other) < ASSET_STATES.indexOf(state) ? other : state);
  }
  return states;
}

function stateOf(work: FieldWork, { assetId, scanned, workProductId }: FieldExpectedAsset): AssetState {
  if (!scanned) return 'unread';
  if (workProductId === null) return 'done';
  const answered = new Set(
    work.assetChecklists
      .filter((entry) => entry.assetId === assetId && entry.workProductId === workProductId)
      .flatMap(({ checklist }) => checklist.fields)
      .filter(({ answer }) => answer)
      .map(({ fieldId }) => fieldId),
  );
  const missing = work.checklists
    .filter(({ perAsset, workProductIds }) => perAsset && workProductIds.includes(workProductId))
    .flatMap(({ checklist }) => checklist.fields)
    .filter(({ fieldId, required }) => required && !answered.has(fieldId));
  if (missing.length === 0) return 'done';
  return missing.every(({ kind }) => kind === 'SIGNATURE') ? 'unsigned' : 'unanswered';
}

/** The assets that need nothing more. */
export const doneAssetIds = (work: FieldWork): Set<string> =>
  new Set([...assetStates(work)].filter(([, state]) => state === 'done').map(([assetId]) => assetId));

interface AssetProgress {
  done: number;
  expected: number;
  /** What the missing ones are called. */
  missing: string[];
}

export function assetProgress(expected: readonly FieldExpectedAsset[], done: ReadonlySet<string>): AssetProgress {
  const missing = expected.filter(({ assetId }) => !done.has(assetId)).map(({ code, assetId }) => code ?? assetId);
  return { done: expected.length - missing.length, expected: expected.length, missing };
}

export const allAssetsDoneText = (stepNumber: number, stepCount: number): string =>
  stepNumber < stepCount
    ? 'Hai fatto tutti i beni. Premi Avanti per i passi successivi.'
    : 'Hai fatto tutti i beni. Premi Avanti per tornare all’intervento.';

/** "Letti tutti i beni. Manca la firma per FRI-003: si compila dal web." */
export const unsignedAssetsText = (codes: readonly string[]): string =>
  `Letti tutti i beni. Manca la firma per ${codes.join(', ')}: si compila dal web.`;

export const ASSET_STATE_TEXT: Readonly<Record<AssetState, string>> = {
  unread: 'Da scansionare',
  unanswered: 'Letto, mancano risposte',
  unsigned: 'Letto, manca la firma: si compila dal web',
  done: 'Fatto',
};
