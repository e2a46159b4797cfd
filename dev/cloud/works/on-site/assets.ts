/*
 * Ties assets to works: it notes that an asset was seen, hangs it on a line, says where it is to
 * go, or places it by census. The functions that touch a work first open it, or its line, with the
 * right they need, then check that the asset belongs to the location, or the other way round for a
 * scan, and pass a new asset list from withAsset to changeWork. Census has no work; it rests on
 * demandCensus and on a scan that was recorded before, so recordAssetScan has to run ahead of
 * placeAssetByCensus with the same scan id.
 */
import type { AssetScanKind, AssetScanMethod } from '../../../../src/api/schema-enums';
import type { AssetRecord } from '../../assets/records';
import { assetView } from '../../assets/view';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import type { AssetDestination, WorkAsset, WorkRecord } from '../records';
import { holds } from '../rights';
import { changeWork, demandUnblocked, openWork } from '../work';
import { lineAt, openLine } from './lines';
import { lineView } from './quantities';

const refuseAsset = (rule: string) => refusal('STOCK_VALIDATION_ERROR', rule);

/**
 * An unknown id gives undefined, which differs from the location id too, so a missing asset and
 * one of another location end in the same refusal.
 */
function assetAt({ state }: CloudContext, locationId: string, id: string): AssetRecord {
  const asset = state.assets.get(id);
  if (asset?.locationId !== locationId) throw refuseAsset('asset_code_unknown');
  return asset;
}

/** The work's assets with one changed, or with a new one that nobody expected. */
function withAsset(
  { assets }: WorkRecord,
  assetId: string,
  serviceId: string | null,
  changes: Partial<WorkAsset>,
): WorkAsset[] {
  // The entry for exactly this asset and service wins, and without one the first entry of the
  // asset under whatever service. An asset expected for service s1 and scanned without naming a
  // line therefore ticks the s1 entry instead of adding a second one.
  const expected =
    assets.find((asset) => asset.assetId === assetId && asset.serviceId === serviceId) ??
    assets.find((asset) => asset.assetId === assetId);
  // The order of the spreads matters: defaults first, then the entry found, then the changes. A
  // found entry keeps its own serviceId even if another was passed, and a scan leaves its
  // destination alone.
  const changed = { assetId, serviceId, scanned: false, destination: null, ...expected, ...changes };
  // Entries are compared by identity, so one entry changes even when the same asset is listed
  // under several services.
  return expected ? assets.map((asset) => (asset === expected ? changed : asset)) : [...assets, changed];
}

/**
 * Without a workId the scan belongs to a census; workProductId names the line that the asset was
 * scanned for.
 */
interface Scan {
  id: string;
  assetId: string;
  workId?: string | null;
  workProductId?: string | null;
  kind: AssetScanKind;
  method: AssetScanMethod;
  deviceAt: string;
}

export function recordAssetScan({ locationId, input }: AtLocation & { input: Scan }, context: CloudContext) {
  const { state } = context;
  const { id, assetId, workId = null, workProductId, kind, method, deviceAt } = input;
  const asset = assetAt(context, locationId, assetId);
  const known = state.assetScans.get(id);
  // A scan id may come again for the same asset, but it cannot move to another one.
  if (known && known.assetId !== assetId) throw refuseAsset('asset_scan_conflict');
  state.assetScans.put({ id, assetId, workId });
  state.assets.put({ ...asset, lastScan: { deviceAt, kind, method } });
  if (workId === null) {
    demandCensus(context, locationId);
    return { arrival: false };
  }
  const { work } = openWork(context, locationId, workId, 'report');
  // Without a line the service is null, and withAsset falls back to whichever entry the asset
  // already has.
  const serviceId = workProductId ? lineAt(context, work, workProductId).serviceId : null;
  // Taken from the work as it was opened, before this scan is marked. With two expected assets the
  // first scan gives true and the second false; a work with no assets yet gives true as well.
  const arrival = work.assets.every(({ scanned }) => !scanned);
  changeWork(context, work, { assets: withAsset(work, assetId, serviceId, { scanned: true }) });
  return { arrival };
}

/**
 * The right to write the fleet is enough by itself. Anyone else needs the right to their own lines
 * and must also pass demandUnblocked.
 */
function demandCensus(context: CloudContext, locationId: string): void {
  if (holds(context, locationId, 'fleet.write')) return;
  if (!holds(context, locationId, 'workSelf.lines')) throw refusal('PERMISSION_DENIED');
  demandUnblocked(context, locationId);
}

/**
 * Putting an asset on a line counts as having scanned it, so the entry is marked as found under
 * the service of that line.
 */
export function addWorkProductAsset(
  { locationId, input }: AtLocation & { input: { workProductId: string; assetId: string } },
  context: CloudContext,
) {
  const { line, work } = openLine(context, { locationId, id: input.workProductId });
  assetAt(context, locationId, input.assetId);
  changeWork(context, work, { assets: withAsset(work, input.assetId, line.serviceId, { scanned: true }) });
  // The view reads the work from the state again, so it has to be built after changeWork for the
  // asset to appear among its assetIds.
  return lineView(context.state, line);
}

type GivenDestination = Partial<AssetDestination> & Pick<AssetDestination, 'kind'>;

export function setWorkAssetDestination(
  { locationId, input }: AtLocation & { input: { workId: string; assetId: string; destination: GivenDestination } },
  context: CloudContext,
) {
  const { work } = openWork(context, locationId, input.workId, 'lines');
  assetAt(context, locationId, input.assetId);
  // Places left out become null, so the stored destination has its four fields whatever the caller
  // sent.
  const { kind, stockLocationId = null, customerId = null, addressId = null } = input.destination;
  const destination = { kind, stockLocationId, customerId, addressId };
  // The null service prefers an entry that has no service, then takes the first one of the asset.
  // An asset not yet listed is added as not scanned.
  return changeWork(context, work, { assets: withAsset(work, input.assetId, null, { destination }) });
}

interface CensusPlace {
  scanId: string;
  assetId: string;
  destination: GivenDestination;
}

/** Where somebody has just seen the asset stand. */
export function placeAssetByCensus({ locationId, input }: AtLocation & { input: CensusPlace }, context: CloudContext) {
  const { state } = context;
  demandCensus(context, locationId);
  const asset = assetAt(context, locationId, input.assetId);
  if (asset.archivedAt !== null) throw refuseAsset('asset_archived');
  // Refuses a scan id that is unknown as well as one recorded for another asset.
  if (state.assetScans.get(input.scanId)?.assetId !== asset.id) throw refuseAsset('asset_scan_conflict');
  const { kind, addressId } = input.destination;
  const address = state.addresses.get(addressId);
  // A placement at a customer needs an address that exists. Other kinds may go without, and the
  // fields of the place are then null.
  if (kind === 'CUSTOMER' && !address) throw refuseAsset('asset_placement_fields_invalid');
  // The first ten characters of the instant are its date, as in 2030-05-01 out of
  // 2030-05-01T08:00:00Z.
  const placedOn = context.nextInstant().slice(0, 10);
  // The customer comes from the address found, not from the customerId that the destination may
  // carry.
  const place = {
    street: address?.street ?? null,
    houseNumber: address?.houseNumber ?? null,
    city: address?.city ?? null,
    customerId: address?.customerId ?? null,
  };
  const entry = { kind: 'PLACEMENT', date: placedOn, title: address?.street ?? 'Magazzino', subtitle: null } as const;
  // The new entry goes in front, which keeps the history with the latest placement first.
  const placed = { ...asset, placement: { kind, placedOn, ...place }, history: [entry, ...asset.history] };
  return assetView(state.assets.put(placed), context);
}
