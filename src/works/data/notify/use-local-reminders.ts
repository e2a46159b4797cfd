import { useEffect } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { LocalDb } from '../../../store/local-db';
import { hasPermission } from '../../../store/permissions/active-permissions';
import { useCatalogVersion } from '../../../ui/use-catalog-version';
import { followWithReminders } from './reminder-loop';
import { syncLocalReminders } from './sync-local-reminders';

/** Reminds whoever is at work of their works at the location, and of nobody else's, without asking the cloud. */
export function useLocalReminders(db: LocalDb, locationId: string | null): void {
  useCatalogVersion();
  const userId = useTillAccounts().active?.userId ?? null;
  const hasWorks = locationId !== null && hasPermission(db, locationId, 'workSelf.read');
  useEffect(() => {
    if (locationId === null) return;
    return followWithReminders(() => syncLocalReminders(db, { locationId, userId, hasWorks }, new Date()));
  }, [db, locationId, hasWorks, userId]);
}
