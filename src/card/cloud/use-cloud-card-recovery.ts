import { useEffect } from 'react';
import type { TillSession } from '../../store/session/till-session';
import { useTill } from '../../ui/navigation/till';
import { startCloudCardRecovery } from './recovery';

/** While a till is at work. A handheld charges no cards. */
export function useCloudCardRecovery({ handheld, locationId }: TillSession): void {
  const { db } = useTill();
  useEffect(() => (handheld ? undefined : startCloudCardRecovery(db, locationId)), [db, handheld, locationId]);
}
