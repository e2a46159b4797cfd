/*
 * Describes what the cloud keeps about assets and their faults, and creates the empty collections
 * for them. Fields are read-only, so a change is made by putting a copy with the new values.
 */
import type {
  AssetHistoryEntryKind,
  AssetPlacementKind,
  AssetScanKind,
  AssetScanMethod,
} from '../../../src/api/schema-enums';
import { Records } from '../records';

/** A thing that the business owns or looks after: it carries a code, and perhaps a tag. */
export interface AssetRecord {
  readonly id: string;
  readonly locationId: string;
  readonly code: string | null;
  readonly name: string;
  readonly kind: string;
  readonly category: string | null;
  readonly productId: string | null;
  readonly shortLinkCode: string | null;
  /**
   * Null as long as the asset is in use; scannedView derives its archived flag from this.
   */
  readonly archivedAt: string | null;
  readonly disposed: boolean;
  readonly placement: {
    readonly kind: AssetPlacementKind;
    readonly placedOn: string;
    readonly street: string | null;
    readonly houseNumber: string | null;
    readonly city: string | null;
    /**
     * The customer at whose place the asset stands; a scan compares it with the customer of the
     * job.
     */
    readonly customerId: string | null;
  } | null;
  readonly lastScan: {
    readonly deviceAt: string;
    readonly kind: AssetScanKind;
    readonly method: AssetScanMethod;
  } | null;
  readonly nfcWrittenAt: string | null;
  readonly nfcLocked: boolean;
  /** Newest first. */
  readonly history: readonly AssetHistoryEntry[];
}

export interface AssetHistoryEntry {
  readonly kind: AssetHistoryEntryKind;
  /**
   * The day alone: a reported fault writes the first ten characters of the instant, as in
   * 2024-05-01.
   */
  readonly date: string;
  readonly title: string | null;
  readonly subtitle: string | null;
}

/**
 * Kept apart from the history entry made with it, so that a repeated report can be recognised by
 * its id.
 */
export interface AssetFaultRecord {
  readonly id: string;
  readonly assetId: string;
  readonly reason: string;
  readonly body: string | null;
}

/**
 * A function, so that each state gets collections of its own.
 */
export const assetRecords = () => ({
  assets: new Records<AssetRecord>(),
  assetFaults: new Records<AssetFaultRecord>(),
});
