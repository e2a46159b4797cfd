import type { AssetDestination, FieldExpectedAsset, FieldLine, FieldWork } from '../../../../domain/works/field-work';

/** Where an asset goes: its kind, and as much else as that kind needs. */
export type GivenDestination = Pick<AssetDestination, 'kind'> & Partial<AssetDestination>;

export interface ServiceQuantity {
  id: string;
  productId: string;
  quantity: string;
  /** When absent, like the unit, that of the replaced line. */
  name?: string;
  uom?: FieldLine['uom'];
  replacesLineId: string | null;
}

/** A line with another quantity is a new line in the place of the old one. */
export function withServiceQuantity(work: FieldWork, service: ServiceQuantity): FieldWork {
  const { id, productId, quantity, name, uom, replacesLineId } = service;
  const replaced = work.lines.find((line) => line.id === replacesLineId);
  const line: FieldLine = {
    id,
    workId: work.id,
    productId,
    name: name ?? replaced?.name ?? '',
    quantity,
    resolvedQuantity: quantity,
    imputedSeconds: 0,
    quantityMode: 'manual',
    uom: uom ?? replaced?.uom ?? null,
    hourly: false,
    assetIds: replaced?.assetIds ?? [],
  };
  const lines = [...work.lines.filter((other) => other !== replaced), line];
  return replaced ? withLineRenamed({ ...work, lines }, replaced.id, id) : { ...work, lines };
}

/** The cloud refuses whatever is said of a line that it no longer has. */
function withLineRenamed(work: FieldWork, oldId: string, newId: string): FieldWork {
  const standing = <Id extends string | null>(id: Id) => (id === oldId ? newId : id);
  const ofLine = <Part extends { workProductId: string | null }>(part: Part): Part => ({
    ...part,
    workProductId: standing(part.workProductId),
  });
  return {
    ...work,
    checklists: work.checklists.map((entry) => ({ ...entry, workProductIds: entry.workProductIds.map(standing) })),
    assetChecklists: work.assetChecklists.map(ofLine),
    expectedAssets: work.expectedAssets.map(ofLine),
  };
}

export const withLineAsset = (work: FieldWork, lineId: string, assetId: string): FieldWork => ({
  ...work,
  lines: work.lines.map((line) =>
    line.id === lineId && !line.assetIds.includes(assetId) ? { ...line, assetIds: [...line.assetIds, assetId] } : line,
  ),
});

export const withAssetScanned = (work: FieldWork, assetId: string): FieldWork =>
  withExpectedAsset(work, assetId, { scanned: true });

export function withAssetDestination(
  work: FieldWork,
  assetId: string,
  destination: GivenDestination | null,
): FieldWork {
  const whole = destination && { stockLocationId: null, customerId: null, addressId: null, ...destination };
  return withExpectedAsset(work, assetId, { destination: whole });
}

const withExpectedAsset = (work: FieldWork, assetId: string, change: Partial<FieldExpectedAsset>): FieldWork => ({
  ...work,
  expectedAssets: work.expectedAssets.map((asset) => (asset.assetId === assetId ? { ...asset, ...change } : asset)),
});
