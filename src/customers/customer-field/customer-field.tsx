import { useEffect, useReducer, useState } from 'react';
import { subscribeCustomerSynced } from '../../store/customers/copy-marks';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { CustomerCard } from './customer-card';
import type { CustomerFieldProps } from './customer-field-props';
import { CustomerSearch } from './customer-search';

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
