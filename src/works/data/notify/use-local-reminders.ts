import { useEffect } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { houseNow } from '../../../store/server-clock';
import { useTill } from '../../../ui/navigation/till';
import { followWithReminders } from './reminder-loop';
import { readReminders, scheduleReminders } from './sync-local-reminders';

/** Reminds whoever is at work of their works at the location, and of nobody else's, without asking the cloud. */
export function useLocalReminders(locationId: string | null): void {
  const { db } = useTill();
  const userId = useTillAccounts().active?.userId ?? null;
  useEffect(() => {
    if (locationId === null) return;
    return followWithReminders(
      db,
      (stored) => readReminders(stored, { locationId, userId }, houseNow()),
      scheduleReminders,
    );
  }, [db, locationId, userId]);
}
