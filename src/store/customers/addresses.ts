import { readCatalogEntity } from '../catalogue/catalogue-store';
import { readAddresses } from '../catalogue/readers/customers';
import type { CatalogAddress } from '../catalogue/records';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import {
  AT_LOCATION,
  fieldsOf,
  laidOver,
  ONLY_READ,
  readOwnCopies,
  stateOf,
  WITH_IDS,
  withOwnCopies,
  writeOwnCopy,
} from './own-copies';
import type { OwnCopyWrite, OwnDetailRow } from './own-copies';
import type { AddressFields, AddressRecord } from './records';

const NO_ADDRESS: AddressFields = {
  street: null,
  houseNumber: null,
  postalCode: null,
  city: null,
  province: null,
  label: null,
};

/** Everybody gets the same list until something is written, so nobody may change it. */
export const readAllAddresses = (db: LocalDb, locationId: string): readonly AddressRecord[] =>
  cachedRead(db, `addresses:${locationId}`, () =>
    seen(readAddresses(db, locationId), readOwnCopies(db, 'address', locationId, AT_LOCATION, locationId)),
  );

const seen = (known: readonly CatalogAddress[], own: readonly OwnDetailRow[]): AddressRecord[] =>
  withOwnCopies(
    known,
    own,
    (address) => ({ ...address, ...ONLY_READ }),
    (row) => ({ ...NO_ADDRESS, ...fieldsOf(row), ...stateOf(row), id: row.id, customerId: row.customer_id }),
  );

export function upsertLocalAddressFields(
  db: LocalDb,
  address: OwnCopyWrite<AddressFields> & { customerId: string },
): void {
  const { id, locationId, customerId } = address;
  const known = readCatalogEntity(db, 'address', locationId, id);
  const own = readOwnCopies<OwnDetailRow>(db, 'address', locationId, WITH_IDS, JSON.stringify([id]));
  const before = seen(known ? [known] : [], own)[0];
  writeOwnCopy(db, 'address', address, customerId, laidOver(NO_ADDRESS, before, address.fields));
}
