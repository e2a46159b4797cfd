import { useEffect } from 'react';
import { workPermissionsFor } from '../../../accounts/access/work-menu';
import { activeAccount, useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { executeGraphql } from '../../../api/execute-graphql';
import { documentFiles } from '../../../platform/documents';
import { subscribeToForeground } from '../../../platform/foreground/subscribe-to-foreground';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { houseNow } from '../../../store/server-clock';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { fieldPullScope } from './field-scope';
import { startFieldWorksPull } from './field-works-loop';
import { pullFieldWorks } from './pull-field-works';

/** Keeps the works of whoever is at work on the device, where they may see any. */
export function useFieldWorksPull(locationId: string | null): void {
  const { db, engine } = useTill();
  const userId = useTillAccounts().active?.userId ?? null;
  const { enabled, assets } = useStored(
    (stored) => fieldPullScope(locationId === null ? [] : workPermissionsFor(readPermissions(stored, locationId))),
    [locationId],
  );

  useEffect(() => {
    if (!enabled || locationId === null) return;
    return startFieldWorksPull({
      pull: () =>
        pullFieldWorks({
          db,
          execute: executeGraphql,
          files: documentFiles,
          locationId,
          timeZone: readLocationTimeZone(db, locationId),
          now: houseNow,
          assets,
          activeUserId: () => activeAccount()?.userId ?? null,
          onResumed: engine.kick,
        }),
      subscribeStatus: engine.subscribe,
      onForeground: subscribeToForeground,
    });
    // Whoever takes over the device gets their own works at once.
  }, [db, engine, locationId, enabled, assets, userId]);
}
