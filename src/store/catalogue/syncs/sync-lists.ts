import type { GraphqlExecutor } from '../../../api/graphql-executor';
import {
  DeliveryZonesDocument,
  LocationAddressesDocument,
  LocationContactsDocument,
} from '../../../api/operations/customers/customers';
import { log } from '../../../platform/log';
import { carryEditsAcceptedSince, pruneSyncedCopies } from '../../customers/catalogue-copies';
import type { LocalDb } from '../../local-db';
import { houseInstant } from '../../server-clock';
import { tillInstant } from '../../till-time';
import { catalogCount } from '../catalogue-store';
import { betweenFrames } from '../pauses';
import type { CatalogRecords } from '../records';
import { prepareReplacement } from '../replacement';
import { failed, type SyncResult } from '../sync-result';
import { dropSettledCopies } from './settled-copies';

type ListKind = 'contact' | 'address' | 'deliveryZone';

interface ListSync<Kind extends ListKind> {
  kind: Kind;
  download(executor: GraphqlExecutor, locationId: string): Promise<CatalogRecords[Kind][]>;
  /** As in "3 contatti". */
  noun: string;
  emptyWarning: string;
  kept: string;
}

export const syncContacts = syncOf({
  kind: 'contact',
  download: async (executor, locationId) =>
    (await executor.execute(LocationContactsDocument, { locationId })).locationContacts.map((contact) => ({
      id: contact.id,
      customerId: contact.customerId,
      denomination: contact.denomination ?? null,
      firstName: contact.firstName ?? null,
      lastName: contact.lastName ?? null,
      email: contact.email ?? null,
      phone: contact.phone ?? null,
      addressId: contact.addressId ?? null,
      displayName: contact.displayName ?? null,
      receivesInvoices: contact.receivesInvoices,
    })),
  noun: 'contatti',
  emptyWarning: 'catalogo: elenco contatti vuoto dal server, non applicato',
  kept: 'recapiti locali conservati',
});

export const syncAddresses = syncOf({
  kind: 'address',
  download: async (executor, locationId) =>
    (await executor.execute(LocationAddressesDocument, { locationId })).locationAddresses.map((address) => ({
      id: address.id,
      customerId: address.customerId,
      street: address.street,
      houseNumber: address.houseNumber ?? null,
      postalCode: address.postalCode,
      city: address.city,
      province: address.province ?? null,
      label: address.label ?? null,
    })),
  noun: 'indirizzi',
  emptyWarning: 'catalogo: elenco indirizzi vuoto dal server, non applicato',
  kept: 'indirizzi locali conservati',
});

export const syncDeliveryZones = syncOf({
  kind: 'deliveryZone',
  download: async (executor, locationId) =>
    (await executor.execute(DeliveryZonesDocument, { locationId })).deliveryZones,
  noun: 'zone',
  emptyWarning: 'catalogo: elenco zone di consegna vuoto dal server, non applicato',
  kept: 'zone locali conservate',
});

/** An empty answer never wipes a list that the till holds: a server's fault is likelier than an office without any. */
function syncOf<Kind extends ListKind>({ kind, download, noun, emptyWarning, kept }: ListSync<Kind>) {
  return async (executor: GraphqlExecutor, db: LocalDb, locationId: string): Promise<SyncResult> => {
    try {
      const startedAt = tillInstant(db);
      const records = await download(executor, locationId);
      const held = catalogCount(db, kind, locationId);
      if (records.length === 0 && held > 0) {
        log.warn(emptyWarning, `${held} ${kept}`);
        return { status: 'refused' };
      }
      const rows = records.map((payload) => ({ id: payload.id, payload }));
      const replacement = await betweenFrames(prepareReplacement(db, kind, locationId, rows));
      db.transaction(() => {
        replacement.write(houseInstant());
        if (kind === 'deliveryZone') return;
        carryEditsAcceptedSince(db, kind, locationId, startedAt);
        // Each takeaway and delivery order may leave one behind, and every search would go through them all.
        pruneSyncedCopies(db, kind, locationId);
        dropSettledCopies(db, kind, locationId, startedAt);
      });
      return { status: 'applied', summary: `${records.length} ${noun}` };
    } catch (error) {
      return failed(error);
    }
  };
}
