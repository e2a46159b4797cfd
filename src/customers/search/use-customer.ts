import { useEffect, useReducer } from 'react';
import { subscribeCustomerSynced } from '../../store/customers/copy-marks';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';

/** A customer as the till has them now. Whoever shows one may still hold the id from before the cloud had its say. */
export function useCustomer(db: LocalDb, locationId: string, knownId: string | null): CustomerRecord | null {
  const [, readAgain] = useReducer((times: number) => times + 1, 0);
  const customer = knownId === null ? null : readCustomer(db, locationId, currentCustomerId(knownId));
  const isPending = customer?.pending === true;
  useEffect(() => (isPending ? subscribeCustomerSynced(readAgain) : undefined), [isPending]);
  return customer;
}
