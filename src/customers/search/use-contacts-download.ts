import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { syncContacts } from '../../store/catalogue/syncs/sync-lists';
import { useTill } from '../../ui/navigation/till';

/** Fetches the phone numbers and e-mail addresses of the location's customers. */
export function useContactsDownload(isWanted = true): void {
  const { db, locationId } = useTill();
  useEffect(() => {
    if (!isWanted) return;
    syncContacts(graphqlExecutor, db, locationId).catch((error: unknown) =>
      log.warn('scheda cliente: contatti non aggiornati', error),
    );
  }, [db, locationId, isWanted]);
}
