import { useEffect, useMemo, useState } from 'react';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { DiskError } from '../../../store/db/disk-error';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { takeWorkCustomers } from '../send/after-all';
import { readWorkCustomers } from '../store/work-customers';
import { useMyCustomers } from './use-my-customers';

const NOBODY: readonly WorkCustomerItem[] = [];

/**
 * The customers as the cloud last told this page; until it does, those of the works on this device. What the device has heard
 * of since, another page may have told the cloud.
 */
export function useWorkCustomers(locationId: string, office: boolean, enabled: boolean) {
  const { db, engine } = useTill();
  const kept = useStored((stored) => readWorkCustomers(stored, locationId), [locationId]);
  const { state, refetch } = useMyCustomers(locationId, '', office, true, enabled);
  const told = state.status === 'ready' ? state.data : null;
  // A page that looks again while the network is away still knows them.
  const [last, setLast] = useState<{ locationId: string; told: readonly WorkCustomerItem[] } | null>(null);
  if (told && told !== last?.told) setLast({ locationId, told });
  useEffect(() => {
    if (!told) return;
    try {
      if (takeWorkCustomers(db, locationId, told) > 0) engine.kick();
    } catch (error) {
      // The next pull brings them again.
      if (!(error instanceof DiskError)) throw error;
    }
  }, [db, engine, locationId, told]);
  const known = told ?? (last?.locationId === locationId ? last.told : kept);
  const customers = useMemo(() => (enabled ? withCompleted(known, kept) : NOBODY), [enabled, known, kept]);
  return { customers, refetch };
}

/** Nobody lacks again what was once there. */
export const withCompleted = (
  customers: readonly WorkCustomerItem[],
  kept: readonly WorkCustomerItem[],
): readonly WorkCustomerItem[] =>
  customers.map((customer) =>
    customer.lite ? (kept.find(({ id, lite }) => id === customer.id && !lite) ?? customer) : customer,
  );
