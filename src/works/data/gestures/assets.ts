import type { AssetScanKind, AssetScanMethod } from '../../../api/schema-enums';
import { newId } from '../../../platform/random/new-id';
import { scanLaneOf, workLaneOf } from '../../../sync/outbox/lanes';
import { withAssetDestination, withAssetScanned, type GivenDestination } from './copy/services-and-assets';
import { awaitPosition } from './await-position';
import type { GestureSetting, RunGesture } from './gesture';

/** Where the device was, and when. */
export interface ScanFix {
  latitude: number;
  longitude: number;
  accuracyM: number | null;
  /** Whether an app on the device had made the position up; null where nobody can tell. */
  mocked: boolean | null;
  at: string;
}

interface Scan {
  workId?: string | null;
  assetId: string;
  workProductId?: string | null;
  kind: AssetScanKind;
  method: AssetScanMethod;
  /** One that is still being looked for keeps the scan on the device for a moment. */
  fix: ScanFix | null | Promise<ScanFix | null>;
}

interface CensusPlacement {
  /** The scan that found the asset. */
  scanId: string;
  assetId: string;
  destination: GivenDestination;
  fix: ScanFix | null;
}

const positionOf = (fix: ScanFix | null) => ({
  latitude: fix?.latitude,
  longitude: fix?.longitude,
  accuracyM: fix?.accuracyM ?? undefined,
  mockLocation: fix?.mocked ?? undefined,
});

export const assetGestures = (run: RunGesture, setting: GestureSetting) => ({
  /** Answers the id of the scan. One outside any work has a lane of its own. */
  recordScan({ workId = null, assetId, workProductId, kind, method, fix }: Scan): string {
    const id = newId();
    const known = fix instanceof Promise ? null : fix;
    run(({ at, patch, queue }) => {
      if (workId !== null) patch(workId, (work) => withAssetScanned(work, assetId));
      const input = {
        id,
        assetId,
        workId: workId ?? undefined,
        workProductId: workProductId ?? undefined,
        kind,
        method,
        deviceAt: known?.at ?? at,
        ...positionOf(known),
      };
      const commandId = queue(workId === null ? scanLaneOf(id) : workLaneOf(workId), 'recordAssetScan', { input });
      if (fix instanceof Promise) awaitPosition(setting, commandId, fix.then(positionOf));
    });
    return id;
  },

  setAssetDestination(given: { workId: string; assetId: string; destination: GivenDestination | null }): void {
    const { workId, assetId, destination } = given;
    run(({ patch, queue }) => {
      patch(workId, (work) => withAssetDestination(work, assetId, destination));
      queue(workLaneOf(workId), 'setWorkAssetDestination', { input: { workId, assetId, destination } });
    });
  },

  /** Goes behind the scan: the cloud places only what was seen. */
  placeByCensus({ scanId, assetId, destination, fix }: CensusPlacement): void {
    run(({ queue }) => {
      const input = { scanId, assetId, destination, latitude: fix?.latitude, longitude: fix?.longitude };
      queue(scanLaneOf(scanId), 'placeAssetByCensus', { input });
    });
  },
});
