import { readAddresses } from '../catalogue/readers/customers';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import type { AddressFields, AddressRecord } from './records';
import { seenRecords, type OwnCopyWrite } from './seen-records';

const ADDRESSES = seenRecords({
  kind: 'address',
  fieldsOf: ({
    street = null,
    houseNumber = null,
    postalCode = null,
    city = null,
    province = null,
    label = null,
  }: Partial<AddressFields>): AddressFields => ({ street, houseNumber, postalCode, city, province, label }),
  factsOf: ({ known, copy }) => ({ customerId: (copy?.customer_id ?? known?.customerId)! }),
});

/** Everybody gets the same list until something is written, so nobody may change it. */
export const readAllAddresses = (db: LocalDb, locationId: string): readonly AddressRecord[] =>
  cachedRead(db, `addresses:${locationId}`, () =>
    ADDRESSES.merge(
      locationId,
      readAddresses(db, locationId),
      ADDRESSES.readOwnCopies(db, locationId, 'location_id = ?', locationId),
    ),
  );

export const upsertLocalAddressFields = (
  db: LocalDb,
  address: OwnCopyWrite<AddressFields> & { customerId: string },
): void => ADDRESSES.write(db, address, address.customerId);
