import type { CustomerFields } from './customer-fields';

/** "device" was made on this till; "server" is the till's own copy of a record that the cloud knew before. */
export type CopyOrigin = 'device' | 'server';

/** Where a record stands between the till and the cloud. */
export interface CopyState {
  /** Null for a record that the till only reads. */
  origin: CopyOrigin | null;
  /** The cloud hasn't confirmed what the till shows. */
  pending: boolean;
  syncedAt: string | null;
  /** Why the cloud refused the record; it then waits for a person. */
  refusedRule: string | null;
}

/** Another customer who has the same identity. */
export interface CustomerConflict {
  id: string;
  locationId: string | null;
}

/** A customer as the till sees them. */
export interface CustomerRecord extends CustomerFields, CopyState {
  id: string;
  locationId: string;
  /** Without fiscal data: nobody can make them out an invoice. */
  isLite: boolean;
  conflicts: readonly CustomerConflict[];
}

export interface ContactFields {
  firstName: string | null;
  lastName: string | null;
  denomination: string | null;
  email: string | null;
  phone: string | null;
  addressId: string | null;
}

export interface ContactRecord extends ContactFields, CopyState {
  id: string;
  customerId: string;
  /** The customer's invoices also go to this e-mail address. */
  receivesInvoices: boolean;
}

export interface AddressFields {
  street: string | null;
  houseNumber: string | null;
  postalCode: string | null;
  city: string | null;
  province: string | null;
  label: string | null;
}

export interface AddressRecord extends AddressFields, CopyState {
  id: string;
  customerId: string;
}
