import { useRef } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import {
  PosMyCustomersDocument,
  PosOfficeCustomersDocument,
  PosOfficeLocationAddressesDocument,
  type OfficeAddress,
  type WorkCustomerItem,
} from '../../../api/operations/works/work-customers';
import { useDebouncedValue } from '../../../ui/remote/use-debounced-value';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { officeCustomerItems } from './office-customers';

const SEARCH_DELAY_MS = 300;

/** The customers that a technician works for, or all of the office's. */
export function useMyCustomers(
  locationId: string,
  search: string,
  office = false,
  withOfficeAddresses = false,
  enabled = true,
) {
  const wanted = useDebouncedValue(search.trim(), SEARCH_DELAY_MS);
  const addressesOf = useOfficeAddresses();
  const key = JSON.stringify([office ? 'office' : 'self', locationId, wanted]);

  return useRemoteQuery(enabled ? key : null, async (): Promise<WorkCustomerItem[]> => {
    const variables = { locationId, search: wanted || null };
    if (!office) return (await executeGraphql(PosMyCustomersDocument, variables)).myCustomers;
    const [{ customers }, addresses] = await Promise.all([
      executeGraphql(PosOfficeCustomersDocument, variables),
      withOfficeAddresses ? addressesOf(locationId) : [],
    ]);
    return officeCustomerItems(customers, addresses);
  });
}

/** Every address of a location, asked for once however often somebody searches; a failed answer is asked for again. */
function useOfficeAddresses() {
  const kept = useRef<{ locationId: string; answer: Promise<OfficeAddress[]> } | null>(null);
  return (locationId: string): Promise<OfficeAddress[]> => {
    if (kept.current?.locationId === locationId) return kept.current.answer;
    const answer = executeGraphql(PosOfficeLocationAddressesDocument, { locationId }).then(
      ({ locationAddresses }) => locationAddresses,
    );
    const mine = { locationId, answer };
    kept.current = mine;
    answer.catch(() => {
      if (kept.current === mine) kept.current = null;
    });
    return answer;
  };
}
