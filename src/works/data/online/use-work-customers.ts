import { useEffect, useMemo, useRef, useState } from 'react';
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
  const kept = useStored((stored) => readWorkCustomers(stored, locationId), [locationId]);
  const { state, refetch } = useMyCustomers(locationId, '', office, true, enabled);
  const told = state.status === 'ready' ? state.data : null;
  // A page that looks again while the network is away still knows them.
  const [last, setLast] = useState<{ locationId: string; told: readonly WorkCustomerItem[] } | null>(null);
  if (told && told !== last?.told) setLast({ locationId, told });
  useKeepCustomers(locationId, told, kept);
  const known = told ?? (last?.locationId === locationId ? last.told : kept);
  const customers = useMemo(() => (enabled ? withCompleted(known, kept) : NOBODY), [enabled, known, kept]);
  return { customers, refetch };
}

/**
 * Keeps on the device what a page was told of its works' customers. A work may reach the device after that: of the
 * customers that are kept by then, the device may have heard since.
 */
export function useKeepCustomers(
  locationId: string,
  told: readonly WorkCustomerItem[] | null,
  kept: readonly WorkCustomerItem[],
): void {
  const { db, engine } = useTill();
  const taken = useRef<readonly WorkCustomerItem[]>(null);
  useEffect(() => {
    if (!told) return;
    const isKept = ({ id }: WorkCustomerItem) => kept.some((customer) => customer.id === id);
    const news = taken.current === told ? told.filter((customer) => !isKept(customer)) : told;
    taken.current = told;
    try {
      if (takeWorkCustomers(db, locationId, news) > 0) engine.kick();
    } catch (error) {
      // The next pull brings them again.
      if (!(error instanceof DiskError)) throw error;
    }
  }, [db, engine, locationId, told, kept]);
}

/** Nobody lacks again what was once there. */
export const withCompleted = (
  customers: readonly WorkCustomerItem[],
  kept: readonly WorkCustomerItem[],
): readonly WorkCustomerItem[] =>
  customers.map((customer) =>
    customer.lite ? (kept.find(({ id, lite }) => id === customer.id && !lite) ?? customer) : customer,
  );
