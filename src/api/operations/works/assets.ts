import { type AnswerOf, flag, listOf, numberOrNull, orNull, text, textOrNull, value } from '../../fields-of';
import type { AssetHistoryEntryKind, AssetPlacementKind, AssetScanKind, AssetScanMethod } from '../../schema-enums';
import { operation } from '../../operation';

const SCANNED_ASSET = {
  id: text,
  code: textOrNull,
  name: text,
  kind: text,
  productId: textOrNull,
  shortLinkCode: textOrNull,
  archived: flag,
  disposed: flag,
  otherCustomer: flag,
};
export interface ScannedAsset extends AnswerOf<typeof SCANNED_ASSET> {}

export const PosAssetByCodeDocument = operation<{ locationId: string; code: string; workId?: string }>(
  'query PosAssetByCode($locationId: ID!, $code: String!, $workId: ID)',
)({ assetByCode: orNull({ $: 'locationId: $locationId, code: $code, workId: $workId', ...SCANNED_ASSET }) });

const ASSET_PLACEMENT = {
  kind: value<AssetPlacementKind>(),
  placedOn: text,
  street: textOrNull,
  houseNumber: textOrNull,
  city: textOrNull,
  customer: orNull({ id: text, companyName: textOrNull, firstName: textOrNull, lastName: textOrNull }),
};
export interface AssetPlacement extends AnswerOf<typeof ASSET_PLACEMENT> {}

const ASSET_WORK = { id: text, title: textOrNull, plannedStartAt: textOrNull };

const ASSET_DETAIL = {
  id: text,
  code: textOrNull,
  name: text,
  category: textOrNull,
  archivedAt: textOrNull,
  /** Null for an asset that was never placed. */
  placement: orNull(ASSET_PLACEMENT),
  currentWork: orNull(ASSET_WORK),
  nextWork: orNull(ASSET_WORK),
  lastScan: orNull({ deviceAt: text, kind: value<AssetScanKind>(), method: value<AssetScanMethod>() }),
};
export interface AssetDetail extends AnswerOf<typeof ASSET_DETAIL> {}

export const PosAssetDetailDocument = operation<{ locationId: string; id: string }>(
  'query PosAssetDetail($locationId: ID!, $id: ID!)',
)({ asset: orNull({ $: 'locationId: $locationId, id: $id', ...ASSET_DETAIL }) });

const ASSET_HISTORY_ENTRY = {
  kind: value<AssetHistoryEntryKind>(),
  date: text,
  workNumber: numberOrNull,
  workTitle: textOrNull,
  title: textOrNull,
  subtitle: textOrNull,
};
export interface AssetHistoryEntry extends AnswerOf<typeof ASSET_HISTORY_ENTRY> {}

export const PosAssetHistoryDocument = operation<{ locationId: string; assetId: string; limit?: number }>(
  'query PosAssetHistory($locationId: ID!, $assetId: ID!, $limit: Int)',
)({
  assetHistory: listOf({
    $: 'locationId: $locationId, assetId: $assetId, limit: $limit, includeReports: true',
    ...ASSET_HISTORY_ENTRY,
  }),
});

const ASSET_TAG = {
  id: text,
  code: textOrNull,
  /** The address that the asset's label or tag carries. */
  publicUrl: textOrNull,
  nfcWrittenAt: textOrNull,
  nfcLocked: flag,
  lastScan: orNull({ kind: value<AssetScanKind>() }),
};
export interface AssetTag extends AnswerOf<typeof ASSET_TAG> {}

export const PosAssetTagsDocument = operation<{ locationId: string }>('query PosAssetTags($locationId: ID!)')({
  assets: listOf({ $: 'locationId: $locationId', ...ASSET_TAG }),
});

export const PosMarkAssetNfcWrittenDocument = operation<{ locationId: string; assetId: string; locked: boolean }>(
  'mutation PosMarkAssetNfcWritten($locationId: ID!, $assetId: ID!, $locked: Boolean!)',
)({
  markAssetNfcWritten: {
    $: 'locationId: $locationId, assetId: $assetId, locked: $locked',
    id: text,
    nfcWrittenAt: textOrNull,
    nfcLocked: flag,
  },
});

const NEARBY_ADDRESS = {
  id: text,
  label: textOrNull,
  street: text,
  houseNumber: textOrNull,
  city: text,
  customer: { id: text, displayName: text },
};
export interface NearbyAddress extends AnswerOf<typeof NEARBY_ADDRESS> {}

export const PosNearestCustomerAddressesDocument = operation<{
  locationId: string;
  latitude: number;
  longitude: number;
  limit: number;
}>('query PosNearestCustomerAddresses($locationId: ID!, $latitude: Float!, $longitude: Float!, $limit: Int!)')({
  nearestCustomerAddresses: listOf({
    $: 'locationId: $locationId, latitude: $latitude, longitude: $longitude, limit: $limit',
    ...NEARBY_ADDRESS,
  }),
});

export const PosAssetFaultReasonsDocument = operation<{ locationId: string }>(
  'query PosAssetFaultReasons($locationId: ID!)',
)({ location: orNull({ $: 'id: $locationId', id: text, assetFaultReasons: listOf(text) }) });

export interface AssetFaultReport {
  /** The same at every attempt, so that a report whose answer was lost isn't filed twice. */
  id: string;
  assetId: string;
  reason: string;
  body?: string;
}

export const PosReportAssetFaultDocument = operation<{ locationId: string; input: AssetFaultReport }>(
  'mutation PosReportAssetFault($locationId: ID!, $input: ReportAssetFaultInput!)',
)({ reportAssetFault: { $: 'locationId: $locationId, input: $input', id: text } });
