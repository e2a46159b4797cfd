import { useEffect } from 'react';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { DiskError } from '../../../store/db/disk-error';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { takeWorkCustomers } from '../send/after-all';
import { readWorkCustomers } from '../store/work-customers';
import { useMyCustomers } from './use-my-customers';

const NOBODY: readonly WorkCustomerItem[] = [];

/** The customers as the cloud last told them; until it does, those of the works on this device. */
export function useWorkCustomers(locationId: string, office: boolean, enabled: boolean) {
  const { db, engine } = useTill();
  const kept = useStored((stored) => readWorkCustomers(stored, locationId), [locationId]);
  const { state, refetch } = useMyCustomers(locationId, '', office, true, enabled);
  const told = state.status === 'ready' ? state.data : null;
  useEffect(() => {
    if (!told) return;
    try {
      if (takeWorkCustomers(db, locationId, told) > 0) engine.kick();
    } catch (error) {
      // The next pull brings them again.
      if (!(error instanceof DiskError)) throw error;
    }
  }, [db, engine, locationId, told]);
  const customers: readonly WorkCustomerItem[] = told ?? (enabled ? kept : NOBODY);
  return { customers, refetch };
}
