import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { syncContacts } from '../../store/catalogue/syncs/sync-lists';
import type { LocalDb } from '../../store/local-db';

/** Fetches the phone numbers and e-mail addresses of the location's customers. `onApplied` stays the same function. */
export function useContactsDownload(db: LocalDb, locationId: string, enabled: boolean, onApplied: () => void): void {
  useEffect(() => {
    if (!enabled) return;
    let isShown = true;
    syncContacts(graphqlExecutor, db, locationId).then(
      ({ status }) => {
        if (status === 'applied' && isShown) onApplied();
      },
      (error: unknown) => log.warn('scheda cliente: contatti non aggiornati', error),
    );
    return () => {
      isShown = false;
    };
  }, [db, locationId, enabled, onApplied]);
}
