import type { CopyKind } from '../../customers/seen-records';
import type { LocalDb } from '../../local-db';

/**
 * Deletes the till's own copies of records that the office has deleted: confirmed before the download began and not in
 * what it brought. One that waits for a person after a refusal stays, and so does one that an unsent command names.
 */
export const dropSettledCopies = (db: LocalDb, kind: CopyKind, locationId: string, downloadStartedAt: string): number =>
  db.run(
    `WITH unsent AS MATERIALIZED (
        SELECT order_id, variables FROM outbox_command WHERE state IN ('pending', 'sending', 'flagged', 'parked')
      )
      DELETE FROM local_${kind} AS copy
      WHERE location_id = ? AND synced_at < ? AND refused_rule IS NULL
        AND NOT EXISTS (SELECT 1 FROM catalog_entity WHERE kind = ? AND location_id = copy.location_id AND id = copy.id)
        AND NOT EXISTS (SELECT 1 FROM unsent WHERE order_id = copy.id OR instr(variables, copy.id))`,
    [locationId, downloadStartedAt, kind],
  );
