import { CustomerKind } from '../../../src/api/schema-enums';
import type { CustomerRule } from '../../../src/sync/refusals/customer-rules';
import { businessOf } from '../at-location';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { CustomerRecord } from './records';
import { isVatNumber } from './vat-number';

export const refuse = (rule: CustomerRule, details?: object) =>
  refusal('CUSTOMER_INVALID', rule, details && { details });

/** What people fill in; the rest of the record is the cloud's. */
export type CustomerFields = Omit<CustomerRecord, 'archivedAt' | 'businessId' | 'id' | 'kind' | 'registeredBy'>;

export const NO_FIELDS: CustomerFields = {
  companyName: null,
  firstName: null,
  lastName: null,
  fiscalCode: null,
  vatNumber: null,
  legalStreet: null,
  legalHouseNumber: null,
  legalPostalCode: null,
  legalCity: null,
  legalProvince: null,
  pecEmail: null,
  sdiRecipientCode: null,
  nickname: null,
  note: null,
  publicAdministration: false,
};

/** Only the fields that were given: an absent one stays as it is, null clears it. */
const givenFields = (input: Partial<CustomerFields>): Partial<CustomerFields> =>
  Object.fromEntries(Object.entries(input).filter(([name]) => name in NO_FIELDS));

const has = (text: string | null) => Boolean(text?.trim());

const hasFiscalIdentity = ({ vatNumber, fiscalCode }: CustomerFields) => has(vatNumber) || has(fiscalCode);

/** The first rule that what was filled in breaks. */
function brokenRule(customer: CustomerFields): CustomerRule | null {
  const { companyName, firstName, lastName, vatNumber, sdiRecipientCode, publicAdministration } = customer;
  if (has(companyName) && (has(firstName) || has(lastName))) return 'customer_type_conflict';
  if (has(firstName) && !has(lastName)) return 'first_name_requires_last_name';
  if (has(lastName) && !has(firstName)) return 'last_name_requires_first_name';
  if (!has(companyName) && !has(lastName)) return 'customer_type_missing';
  if (publicAdministration && sdiRecipientCode?.length !== 6) return 'sdi_recipient_code_invalid';
  return vatNumber && !isVatNumber(vatNumber) ? 'vat_number_invalid' : null;
}

export function customerAt(context: CloudContext, locationId: string, id: string): CustomerRecord {
  const customer = context.state.customers.get(id);
  if (!customer) throw refusal('NOT_FOUND', 'customer_not_found');
  if (customer.businessId !== businessOf(context, { locationId })) throw refuse('customer_business_mismatch');
  return customer;
}

function sameFiscalIdentity({ state }: CloudContext, customer: CustomerFields & { businessId: string }) {
  const { vatNumber, fiscalCode, businessId } = customer;
  const same = new Set([
    ...(has(vatNumber) ? state.customers.where('vatNumber', vatNumber) : []),
    ...(has(fiscalCode) ? state.customers.where('fiscalCode', fiscalCode) : []),
  ]);
  return [...same].filter((other) => other.businessId === businessId && other.archivedAt === null);
}

export interface NewCustomer extends Partial<CustomerFields> {
  id?: string | null;
  locationId: string;
}

export function createCustomer(
  { adoptExisting, ...input }: NewCustomer & { adoptExisting: boolean },
  context: CloudContext,
): CustomerRecord {
  const customer = newCustomer(input, context);
  const [existing] = adoptExisting ? sameFiscalIdentity(context, customer) : [];
  return existing ?? keep(customer, input.locationId, context);
}

/** A name is enough to bring somebody a pizza. */
export function createLiteCustomer(input: NewCustomer, context: CloudContext): CustomerRecord {
  const customer = newCustomer(input, context);
  if (!has(customer.companyName) && !has(customer.firstName) && !has(customer.lastName)) {
    throw refuse('customer_type_missing');
  }
  return context.state.customers.put({ ...customer, kind: CustomerKind.Lite });
}

function newCustomer({ id: given, locationId, ...fields }: NewCustomer, context: CloudContext) {
  const id = given ?? context.clock.newId();
  if (context.state.customers.get(id)) throw refuse('customer_id_taken');
  return {
    ...NO_FIELDS,
    ...givenFields(fields),
    id,
    businessId: businessOf(context, { locationId }),
    archivedAt: null,
  };
}

type CustomerChanges = NewCustomer & { id: string };

export function updateCustomer({ id, locationId, ...fields }: CustomerChanges, context: CloudContext): CustomerRecord {
  const old = customerAt(context, locationId, id);
  const customer = { ...old, ...givenFields(fields) };
  if (hasFiscalIdentity(old) && !hasFiscalIdentity(customer) && hasDocuments(context, id)) {
    throw refuse('customer_has_documents');
  }
  return keep(customer, locationId, context);
}

const hasDocuments = ({ state }: CloudContext, customerId: string) =>
  state.orders.where('customerId', customerId).some(({ id }) => state.payments.where('orderId', id).length > 0);

export function promoteCustomer({ id, locationId, ...fields }: CustomerChanges, context: CloudContext): CustomerRecord {
  const old = customerAt(context, locationId, id);
  if (old.kind === CustomerKind.Fiscal) throw refuse('customer_already_fiscal');
  const customer = { ...old, ...givenFields(fields) };
  if (!hasFiscalIdentity(customer)) throw refuse('fiscal_identifier_required');
  return keep(customer, locationId, context);
}

function keep(customer: Omit<CustomerRecord, 'kind'>, locationId: string, context: CloudContext): CustomerRecord {
  const broken = brokenRule(customer);
  if (broken) throw refuse(broken);
  const conflicts = sameFiscalIdentity(context, customer).filter(({ id }) => id !== customer.id);
  if (conflicts.length > 0) {
    throw refuse('customer_fiscal_duplicate', { conflicts: conflicts.map(({ id }) => ({ id, locationId })) });
  }
  const kind = hasFiscalIdentity(customer) ? CustomerKind.Fiscal : CustomerKind.Lite;
  return context.state.customers.put({ ...customer, kind });
}
