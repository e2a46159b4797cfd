import { useEffect } from 'react';
import type { TillSession } from '../../store/session/till-session';
import { useTill } from '../../ui/navigation/till';
import { startCloudCardRecovery } from './recovery';

/** Also on a handheld: it charges no cards, but may have been a till a moment ago. */
export function useCloudCardRecovery({ locationId }: TillSession): void {
  const { db } = useTill();
  useEffect(() => startCloudCardRecovery(db, locationId), [db, locationId]);
}
