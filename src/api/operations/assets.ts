import type { AssetHistoryEntryKind, AssetPlacementKind, AssetScanKind, AssetScanMethod } from '../schema-enums';
import { graphql } from '../graphql-executor';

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

export const PosAssetByCodeDocument = graphql<
  { assetByCode: ScannedAsset | null },
  { locationId: string; code: string; workId?: string }
>(`
  query PosAssetByCode($locationId: ID!, $code: String!, $workId: ID) {
    assetByCode(locationId: $locationId, code: $code, workId: $workId) {
      id
      code
      name
      kind
      productId
      shortLinkCode
      archived
      disposed
      otherCustomer
    }
  }
`);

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

export const PosAssetDetailDocument = graphql<{ asset: AssetDetail | null }, { locationId: string; id: string }>(`
  query PosAssetDetail($locationId: ID!, $id: ID!) {
    asset(locationId: $locationId, id: $id) {
      id
      code
      name
      category
      archivedAt
      placement {
        kind
        placedOn
        street
        houseNumber
        city
        customer {
          id
          companyName
          firstName
          lastName
        }
      }
      currentWork {
        id
        title
        plannedStartAt
      }
      nextWork {
        id
        title
        plannedStartAt
      }
      lastScan {
        deviceAt
        kind
        method
      }
    }
  }
`);

export interface AssetHistoryEntry {
  kind: AssetHistoryEntryKind;
  date: string;
  workNumber: number | null;
  workTitle: string | null;
  title: string | null;
  subtitle: string | null;
}

export const PosAssetHistoryDocument = graphql<
  { assetHistory: AssetHistoryEntry[] },
  { locationId: string; assetId: string; limit?: number }
>(`
  query PosAssetHistory($locationId: ID!, $assetId: ID!, $limit: Int) {
    assetHistory(locationId: $locationId, assetId: $assetId, limit: $limit, includeReports: true) {
      kind
      date
      workNumber
      workTitle
      title
      subtitle
    }
  }
`);

export interface AssetTag {
  id: string;
  code: string | null;
  /** The address that the asset's label or tag carries. */
  publicUrl: string | null;
  nfcWrittenAt: string | null;
  nfcLocked: boolean;
  lastScan: { kind: AssetScanKind } | null;
}

export const PosAssetTagsDocument = graphql<{ assets: AssetTag[] }, { locationId: string }>(`
  query PosAssetTags($locationId: ID!) {
    assets(locationId: $locationId) {
      id
      code
      publicUrl
      nfcWrittenAt
      nfcLocked
      lastScan {
        kind
      }
    }
  }
`);

export const PosMarkAssetNfcWrittenDocument = graphql<
  { markAssetNfcWritten: Pick<AssetTag, 'id' | 'nfcWrittenAt' | 'nfcLocked'> },
  { locationId: string; assetId: string; locked: boolean }
>(`
  mutation PosMarkAssetNfcWritten($locationId: ID!, $assetId: ID!, $locked: Boolean!) {
    markAssetNfcWritten(locationId: $locationId, assetId: $assetId, locked: $locked) {
      id
      nfcWrittenAt
      nfcLocked
    }
  }
`);

export interface NearbyAddress {
  id: string;
  label: string | null;
  street: string;
  houseNumber: string | null;
  city: string;
  customer: { id: string; displayName: string };
}

export const PosNearestCustomerAddressesDocument = graphql<
  { nearestCustomerAddresses: NearbyAddress[] },
  { locationId: string; latitude: number; longitude: number; limit: number }
>(`
  query PosNearestCustomerAddresses($locationId: ID!, $latitude: Float!, $longitude: Float!, $limit: Int!) {
    nearestCustomerAddresses(locationId: $locationId, latitude: $latitude, longitude: $longitude, limit: $limit) {
      id
      label
      street
      houseNumber
      city
      customer {
        id
        displayName
      }
    }
  }
`);

export const PosAssetFaultReasonsDocument = graphql<
  { location: { id: string; assetFaultReasons: string[] } | null },
  { locationId: string }
>(`
  query PosAssetFaultReasons($locationId: ID!) {
    location(id: $locationId) {
      id
      assetFaultReasons
    }
  }
`);

export interface AssetFaultReport {
  /** The same at every attempt, so that a report whose answer was lost isn't filed twice. */
  id: string;
  assetId: string;
  reason: string;
  body?: string;
}

export const PosReportAssetFaultDocument = graphql<
  { reportAssetFault: { id: string } },
  { locationId: string; input: AssetFaultReport }
>(`
  mutation PosReportAssetFault($locationId: ID!, $input: ReportAssetFaultInput!) {
    reportAssetFault(locationId: $locationId, input: $input) {
      id
    }
  }
`);
