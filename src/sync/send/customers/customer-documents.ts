import * as customers from '../../../api/operations/customers/customers';
import type { CommandKind } from '../../../domain/commands/command-kinds';

/** The commands answered by `readCustomerAnswer` and refused as `readCustomerRefusal` reads it. */
export const CUSTOMER_DOCUMENTS = {
  createCustomer: customers.CreateCustomerDocument,
  updateCustomer: customers.UpdateCustomerDocument,
  createLiteCustomer: customers.CreateLiteCustomerDocument,
  promoteCustomer: customers.PromoteCustomerDocument,
  setCustomerArchived: customers.SetCustomerArchivedDocument,
  createContact: customers.CreateContactDocument,
  updateContact: customers.UpdateContactDocument,
  createAddress: customers.CreateAddressDocument,
  updateAddress: customers.UpdateAddressDocument,
} satisfies Partial<Record<CommandKind, unknown>>;
