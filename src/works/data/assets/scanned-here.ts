import type { LocalDb } from '../../../store/local-db';
import { IN_WORK_OR_SCAN_LANE } from '../../../sync/outbox/queue/command-state';

/** The assets that were scanned on this device lately: the cloud counts them only once it has heard of it. */
export const assetsScannedHere = (db: LocalDb): ReadonlySet<string> =>
  new Set(
    db
      .all<{ id: string }>(
        `SELECT DISTINCT json_extract(variables, '$.input.assetId') AS id FROM outbox_command
          WHERE ${IN_WORK_OR_SCAN_LANE} AND kind = 'recordAssetScan' AND state <> 'discarded'`,
      )
      .map(({ id }) => id),
  );
