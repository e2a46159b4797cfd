import type { AssetHistoryEntryKind, AssetPlacementKind, AssetScanKind, AssetScanMethod } from '../../schema-enums';
import { operation } from '../../operation';

export interface ScannedAsset {
  id: string;
  code: string | null;
  name: string;
  kind: string;
  productId: string | null;
  shortLinkCode: string | null;
  archived: boolean;
  disposed: boolean;
  otherCustomer: boolean;
}

export const PosAssetByCodeDocument = operation<
  { assetByCode: ScannedAsset | null },
  { locationId: string; code: string; workId?: string }
>('query PosAssetByCode($locationId: ID!, $code: String!, $workId: ID)', {
  assetByCode: {
    $: 'locationId: $locationId, code: $code, workId: $workId',
    id: true,
    code: true,
    name: true,
    kind: true,
    productId: true,
    shortLinkCode: true,
    archived: true,
    disposed: true,
    otherCustomer: true,
  },
});

export interface AssetPlacement {
  kind: AssetPlacementKind;
  placedOn: string;
  street: string | null;
  houseNumber: string | null;
  city: string | null;
  customer: { id: string; companyName: string | null; firstName: string | null; lastName: string | null } | null;
}

export interface AssetWork {
  id: string;
  title: string | null;
  plannedStartAt: string | null;
}

export interface AssetDetail {
  id: string;
  code: string | null;
  name: string;
  category: string | null;
  archivedAt: string | null;
  /** Null for an asset that was never placed. */
  placement: AssetPlacement | null;
  currentWork: AssetWork | null;
  nextWork: AssetWork | null;
  lastScan: { deviceAt: string; kind: AssetScanKind; method: AssetScanMethod } | null;
}

export const PosAssetDetailDocument = operation<{ asset: AssetDetail | null }, { locationId: string; id: string }>(
  'query PosAssetDetail($locationId: ID!, $id: ID!)',
  {
    asset: {
      $: 'locationId: $locationId, id: $id',
      id: true,
      code: true,
      name: true,
      category: true,
      archivedAt: true,
      placement: {
        kind: true,
        placedOn: true,
        street: true,
        houseNumber: true,
        city: true,
        customer: { id: true, companyName: true, firstName: true, lastName: true },
      },
      currentWork: { id: true, title: true, plannedStartAt: true },
      nextWork: { id: true, title: true, plannedStartAt: true },
      lastScan: { deviceAt: true, kind: true, method: true },
    },
  },
);

export interface AssetHistoryEntry {
  kind: AssetHistoryEntryKind;
  date: string;
  workNumber: number | null;
  workTitle: string | null;
  title: string | null;
  subtitle: string | null;
}

export const PosAssetHistoryDocument = operation<
  { assetHistory: AssetHistoryEntry[] },
  { locationId: string; assetId: string; limit?: number }
>('query PosAssetHistory($locationId: ID!, $assetId: ID!, $limit: Int)', {
  assetHistory: {
    $: 'locationId: $locationId, assetId: $assetId, limit: $limit, includeReports: true',
    kind: true,
    date: true,
    workNumber: true,
    workTitle: true,
    title: true,
    subtitle: true,
  },
});

export interface AssetTag {
  id: string;
  code: string | null;
  /** The address that the asset's label or tag carries. */
  publicUrl: string | null;
  nfcWrittenAt: string | null;
  nfcLocked: boolean;
  lastScan: { kind: AssetScanKind } | null;
}

export const PosAssetTagsDocument = operation<{ assets: AssetTag[] }, { locationId: string }>(
  'query PosAssetTags($locationId: ID!)',
  {
    assets: {
      $: 'locationId: $locationId',
      id: true,
      code: true,
      publicUrl: true,
      nfcWrittenAt: true,
      nfcLocked: true,
      lastScan: { kind: true },
    },
  },
);

export const PosMarkAssetNfcWrittenDocument = operation<
  { markAssetNfcWritten: Pick<AssetTag, 'id' | 'nfcWrittenAt' | 'nfcLocked'> },
  { locationId: string; assetId: string; locked: boolean }
>('mutation PosMarkAssetNfcWritten($locationId: ID!, $assetId: ID!, $locked: Boolean!)', {
  markAssetNfcWritten: {
    $: 'locationId: $locationId, assetId: $assetId, locked: $locked',
    id: true,
    nfcWrittenAt: true,
    nfcLocked: true,
  },
});

export interface NearbyAddress {
  id: string;
  label: string | null;
  street: string;
  houseNumber: string | null;
  city: string;
  customer: { id: string; displayName: string };
}

export const PosNearestCustomerAddressesDocument = operation<
  { nearestCustomerAddresses: NearbyAddress[] },
  { locationId: string; latitude: number; longitude: number; limit: number }
>('query PosNearestCustomerAddresses($locationId: ID!, $latitude: Float!, $longitude: Float!, $limit: Int!)', {
  nearestCustomerAddresses: {
    $: 'locationId: $locationId, latitude: $latitude, longitude: $longitude, limit: $limit',
    id: true,
    label: true,
    street: true,
    houseNumber: true,
    city: true,
    customer: { id: true, displayName: true },
  },
});

export const PosAssetFaultReasonsDocument = operation<
  { location: { id: string; assetFaultReasons: string[] } | null },
  { locationId: string }
>('query PosAssetFaultReasons($locationId: ID!)', {
  location: { $: 'id: $locationId', id: true, assetFaultReasons: true },
});

export interface AssetFaultReport {
  /** The same at every attempt, so that a report whose answer was lost isn't filed twice. */
  id: string;
  assetId: string;
  reason: string;
  body?: string;
}

export const PosReportAssetFaultDocument = operation<
  { reportAssetFault: { id: string } },
  { locationId: string; input: AssetFaultReport }
>('mutation PosReportAssetFault($locationId: ID!, $input: ReportAssetFaultInput!)', {
  reportAssetFault: { $: 'locationId: $locationId, input: $input', id: true },
});
