import type { CommandKind } from '../../domain/commands/command-kinds';
import { customerKindOf } from '../../domain/fiscal-identity/customer-problems';
import { readCatalogEntity } from '../catalogue/catalogue-store';
import type { LocalDb } from '../local-db';
import type { CopyKind } from './seen-records';

/**
 * Writes an edit that the cloud has accepted into the catalogue's record. That shows again from now on, and the next
 * download may be hours away.
 */
export function carryIntoCatalogue(
  db: LocalDb,
  kind: CopyKind,
  locationId: string,
  id: string,
  edit: Readonly<Record<string, unknown>>,
): void {
  const record: object | null = readCatalogEntity(db, kind, locationId, id);
  if (record === null) return;
  const carried = Object.entries(edit).filter(([name]) => name in record);
  const edited: Record<string, unknown> = { ...record, ...Object.fromEntries(carried) };
  if (kind === 'customer') edited.kind = customerKindOf(edited);
  db.run('UPDATE catalog_entity SET payload = ? WHERE kind = ? AND location_id = ? AND id = ?', [
    JSON.stringify(edited),
    kind,
    locationId,
    id,
  ]);
}

const EDIT_COMMANDS = {
  customer: 'updateCustomer',
  contact: 'updateContact',
  address: 'updateAddress',
} as const satisfies Record<CopyKind, CommandKind>;

/** A list that was already on its way when the cloud took an edit has the record as it was before. */
export function carryEditsAcceptedSince(db: LocalDb, kind: CopyKind, locationId: string, since: string): void {
  const accepted = db.all<{ variables: string }>(
    `SELECT variables FROM outbox_command WHERE state = 'done' AND updated_at >= ? AND kind = ? ORDER BY seq`,
    [since, EDIT_COMMANDS[kind]],
  );
  for (const { variables } of accepted) {
    const edit = JSON.parse(variables) as { id: string; locationId: string };
    if (edit.locationId === locationId) carryIntoCatalogue(db, kind, locationId, edit.id, edit);
  }
}

/** Lets go of what was edited here, for a customer whom the catalogue can still show. */
export const dropLocalCustomerEdits = (db: LocalDb, customerId: string): boolean =>
  db.run(
    `DELETE FROM local_customer
      WHERE id = ? AND EXISTS (SELECT 1 FROM catalog_entity WHERE kind = 'customer' AND id = local_customer.id)`,
    [customerId],
  ) > 0;

/** Deletes confirmed copies that the catalogue has caught up with, and answers how many there were. */
export const pruneSyncedCopies = (db: LocalDb, kind: CopyKind, locationId: string): number =>
  db.run(
    `DELETE FROM local_${kind} AS copy
      WHERE location_id = ? AND synced_at IS NOT NULL AND refused_rule IS NULL AND EXISTS (
        SELECT 1 FROM catalog_entity WHERE kind = ? AND location_id = copy.location_id AND id = copy.id)`,
    [locationId, kind],
  );

export const pruneSyncedCustomers = (db: LocalDb, locationId: string): number =>
  pruneSyncedCopies(db, 'customer', locationId);
