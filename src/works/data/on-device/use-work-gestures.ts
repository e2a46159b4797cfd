import { useMemo } from 'react';
import { activeAccount } from '../../../accounts/session/linked-accounts/till-accounts';
import { houseNow } from '../../../store/server-clock';
import { useTill } from '../../../ui/navigation/till';
import { createWorkGestures, type WorkGestures } from '../gestures/work-gestures';

export function useWorkGestures(locationId: string, businessId: string): WorkGestures {
  const { db, engine } = useTill();
  return useMemo(
    () =>
      createWorkGestures({
        db,
        locationId,
        businessId,
        now: houseNow,
        onStored: engine.kick,
        signerUserId: activeUserId,
      }),
    [db, engine, locationId, businessId],
  );
}

function activeUserId(): string | null {
  try {
    return activeAccount()?.userId ?? null;
  } catch {
    // The accounts aren't read yet: the outbox knows whose turn it is.
    return null;
  }
}
