import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';

/** A customer as the till has them now. Whoever shows one may still hold the id from before the cloud had its say. */
export function useCustomer(knownId: string | null): CustomerRecord | null {
  const { locationId } = useTill();
  return useStored(
    (db) => (knownId === null ? null : readCustomer(db, locationId, currentCustomerId(knownId))),
    [locationId, knownId],
  );
}
