import {
  readCatalog,
  readCatalogEntitiesByIds,
  readCatalogEntity,
  readCatalogWhereJsonLike,
} from '../../store/catalogue/catalogue-store';
import { CONTACT_SEARCH_FIELDS, CUSTOMER_SEARCH_FIELDS } from '../../store/catalogue/readers/customers';
import type { CatalogContact } from '../../store/catalogue/records';
import { spreadPattern } from '../../store/catalogue/search-catalogue';
import type { LocalDb } from '../../store/local-db';

export const CUSTOMER_SEARCH_JSON_PATHS = CUSTOMER_SEARCH_FIELDS.map((field) => `$.${field}`);
export const CONTACT_SEARCH_JSON_PATHS = CONTACT_SEARCH_FIELDS.map((field) => `$.${field}`);

export const readCustomerById = (db: LocalDb, locationId: string, id: string) =>
  readCatalogEntity(db, 'customer', locationId, id);

export const readCustomersByIds = (db: LocalDb, locationId: string, ids: readonly string[]) =>
  readCatalogEntitiesByIds(db, 'customer', locationId, ids);

export const readContacts = (db: LocalDb, locationId: string) => readCatalog(db, 'contact', locationId);

export const readContactById = (db: LocalDb, locationId: string, id: string) =>
  readCatalogEntity(db, 'contact', locationId, id);

export const readContactsByIds = (db: LocalDb, locationId: string, ids: readonly string[]) =>
  readCatalogEntitiesByIds(db, 'contact', locationId, ids);

/** Matches every number that holds these digits in this order, however it was typed. */
export const phoneLikePattern = spreadPattern;

export const readContactsByPhoneNeedle = (db: LocalDb, locationId: string, needle: string): CatalogContact[] =>
  readCatalogWhereJsonLike(db, 'contact', locationId, '$.phone', phoneLikePattern(needle));
