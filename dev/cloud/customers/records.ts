/*
 * Describes the records kept for customers, their contacts and addresses, guest accounts,
 * companies and delivery zones, and creates the collections that hold them. Contacts and addresses
 * point to their customer by id, while a guest account lists the ids of its customers, one
 * direction only. Fields are read-only, so a change means putting a new copy of the whole record
 * under the same id.
 */
import type { CustomerKind } from '../../../src/api/schema-enums';
import { Records } from '../records';

/** Every location of the business sees its customers. */
export interface CustomerRecord {
  readonly id: string;
  readonly businessId: string;
  readonly kind: CustomerKind;
  readonly companyName: string | null;
  readonly firstName: string | null;
  readonly lastName: string | null;
  readonly fiscalCode: string | null;
  readonly vatNumber: string | null;
  readonly legalStreet: string | null;
  readonly legalHouseNumber: string | null;
  readonly legalPostalCode: string | null;
  readonly legalCity: string | null;
  readonly legalProvince: string | null;
  readonly pecEmail: string | null;
  readonly sdiRecipientCode: string | null;
  readonly nickname: string | null;
  readonly note: string | null;
  /**
   * Absent on records that never had it set, so undefined has to be read as well as true and
   * false.
   */
  readonly publicAdministration?: boolean;
  /** The technician who wrote them down on site. */
  readonly registeredBy?: string;
  /**
   * Null while the customer is in use, otherwise the instant of archiving. Archived customers stay
   * in the collection, so whoever lists them must filter.
   */
  readonly archivedAt: string | null;
}

export interface ContactRecord {
  readonly id: string;
  readonly businessId: string;
  /**
   * Rewritten when two customers are merged, so it can change during the contact's life.
   */
  readonly customerId: string;
  readonly denomination: string | null;
  readonly firstName: string | null;
  readonly lastName: string | null;
  readonly email: string | null;
  /**
   * A customer has no phone of their own: their view shows the first one filled in among their
   * contacts.
   */
  readonly phone: string | null;
  /**
   * The address this contact goes with, or null when none was given.
   */
  readonly addressId: string | null;
  readonly receivesInvoices: boolean;
  readonly receivesReports: boolean;
}

export interface AddressRecord {
  readonly id: string;
  readonly businessId: string;
  readonly customerId: string;
  readonly street: string;
  readonly houseNumber: string | null;
  readonly postalCode: string;
  readonly city: string;
  readonly province: string | null;
  readonly label: string | null;
  /**
   * Null is shown as IT by the address view.
   */
  readonly country: string | null;
  /**
   * Null when the place is not known; such an address is left out of the search for the nearest
   * ones.
   */
  readonly position: { readonly latitude: number; readonly longitude: number } | null;
}

/** A guest's own account with the app; the id is what its QR code says. */
export interface GuestAccountRecord {
  readonly id: string;
  readonly firstName: string;
  readonly lastName: string;
  /** The businesses' own records of this guest. */
  readonly customerIds: readonly string[];
}

/** The public register of companies. */
export interface CompanyRecord {
  /** The VAT number, with its country. */
  readonly id: string;
  /**
   * Named differently from the companyName of a customer, so a company can't simply be spread into
   * one.
   */
  readonly businessName: string;
  readonly fiscalCode: string | null;
  readonly sdiRecipientCode: string | null;
  readonly legalStreet: string;
  readonly legalHouseNumber: string | null;
  readonly legalPostalCode: string;
  readonly legalCity: string;
  readonly legalProvince: string | null;
  readonly legalCountry: string;
}

export interface DeliveryZoneRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly postalCodes: readonly string[];
  /**
   * Whole cents, like the minimum order below.
   */
  readonly deliveryFeeCents: number;
  readonly minOrderCents: number;
  readonly extraMinutes: number;
  /** Whole percent. */
  readonly vatRate: number;
  /**
   * Lower numbers are listed first.
   */
  readonly sortOrder: number;
  readonly archivedAt: string | null;
}

/**
 * Each call builds new, empty collections, so two states made from it share no records.
 */
export const customerRecords = () => ({
  customers: new Records<CustomerRecord>(),
  contacts: new Records<ContactRecord>(),
  addresses: new Records<AddressRecord>(),
  guestAccounts: new Records<GuestAccountRecord>(),
  companies: new Records<CompanyRecord>(),
  deliveryZones: new Records<DeliveryZoneRecord>(),
});
