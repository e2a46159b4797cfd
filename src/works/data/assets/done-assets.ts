import type { FieldChecklist, FieldExpectedAsset, FieldWork } from '../../../domain/works/field-work';

/** The assets that need nothing more: every required question of their services is answered for them. */
export function doneAssetIds(work: FieldWork): Set<string> {
  const linesOf = new Map<string, Set<string>>();
  const addLine = (assetId: string, lineId: string) =>
    linesOf.set(assetId, (linesOf.get(assetId) ?? new Set()).add(lineId));
  for (const { id, assetIds } of work.lines) for (const assetId of assetIds) addLine(assetId, id);
  for (const { assetId, workProductId } of work.assetChecklists) if (workProductId) addLine(assetId, workProductId);

  const answered = new Set(
    work.assetChecklists.flatMap(({ assetId, checklist }) =>
      checklist.fields.filter(({ answer }) => answer).map(({ fieldId }) => answerKey(assetId, fieldId)),
    ),
  );
  const isAnswered = (assetId: string, asks: (checklist: FieldChecklist) => boolean) =>
    work.checklists
      .filter(asks)
      .flatMap(({ checklist }) => checklist.fields)
      .every(({ fieldId, required }) => !required || answered.has(answerKey(assetId, fieldId)));
  const isDoneOnLine = (assetId: string, lineId: string) =>
    isAnswered(
      assetId,
      ({ perAsset, workProductIds }) => perAsset && (workProductIds.length === 0 || workProductIds.includes(lineId)),
    );

  const onLines = [...linesOf].filter(([assetId, lines]) => [...lines].every((line) => isDoneOnLine(assetId, line)));
  // An asset without a service has to be seen, and is asked whatever any service asks about its assets.
  const seen = work.expectedAssets.filter(
    ({ assetId, scanned, workProductId }) =>
      scanned && workProductId === null && isAnswered(assetId, ({ perAsset }) => perAsset),
  );
  return new Set([...onLines.map(([assetId]) => assetId), ...seen.map(({ assetId }) => assetId)]);
}

const answerKey = (assetId: string, fieldId: string) => JSON.stringify([assetId, fieldId]);

export interface AssetProgress {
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
