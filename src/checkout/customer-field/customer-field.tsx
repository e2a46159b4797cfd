import { useEffect, useReducer, useState } from 'react';
import { subscribeCustomerSynced } from '../../store/customers/copy-marks';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { CustomerCard } from './customer-card';
import { CustomerSearch } from './customer-search';

export interface CustomerFieldProps {
  db: LocalDb;
  locationId: string;
  /** The customer chosen now. */
  customerId: string | null;
  /** For a fiscal document: only customers whom it can name may be chosen. */
  forInvoice: boolean;
  /** The document can be nothing but an invoice. */
  invoiceOnly?: boolean;
  onPick(customerId: string | null): void;
  /** The search has the focus, or no longer has it. */
  onSearchFocusChange?(focused: boolean): void;
  /** Finds customers by the people who belong to them too. */
  searchContacts?: boolean;
  /** Makes a new customer, starting from what was searched for. */
  onRequestNew?(text: string): void;
  onRequestEdit?(customer: CustomerRecord): void;
  /** Stands under the name of the chosen customer in place of their fiscal data. */
  pickedDetails?: string;
  /** Another number reads the customers again. */
  refreshKey?: number;
}

/** The one way to choose a customer. */
export function CustomerField(field: CustomerFieldProps) {
  const { db, locationId, customerId } = field;
  const customer = useCustomer(db, locationId, customerId);
  // Whoever replaces a customer wants to type the next one at once.
  const [isReplacing, replace] = useState(false);
  if (!customer) return <CustomerSearch {...field} autoFocus={isReplacing} />;
  return (
    <CustomerCard
      {...field}
      customer={customer}
      onReplace={() => {
        replace(true);
        field.onPick(null);
      }}
    />
  );
}

function useCustomer(db: LocalDb, locationId: string, customerId: string | null): CustomerRecord | null {
  const [, readAgain] = useReducer((times: number) => times + 1, 0);
  const customer = customerId === null ? null : readCustomer(db, locationId, customerId);
  const isPending = customer?.pending === true;
  useEffect(() => (isPending ? subscribeCustomerSynced(readAgain) : undefined), [isPending]);
  return customer;
}
