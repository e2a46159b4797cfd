import { useEffect } from 'react';
import type { LocalDb } from '../../store/local-db';
import type { TillSession } from '../../store/session/till-session';
import { startCloudCardRecovery } from './recovery';

/** While a till is at work. A handheld charges no cards. */
export function useCloudCardRecovery(db: LocalDb | null, session: TillSession | null): void {
  const locationId = session && !session.handheld ? session.locationId : null;
  useEffect(() => (db && locationId !== null ? startCloudCardRecovery(db, locationId) : undefined), [db, locationId]);
}
