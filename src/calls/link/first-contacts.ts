import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { catalogCount } from '../../store/catalogue/catalogue-store';
import { bumpCatalogVersion } from '../../store/catalogue/catalogue-version';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import { syncAddresses, syncContacts, syncDeliveryZones } from '../../store/catalogue/syncs/sync-lists';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId } from '../../store/settings/session-choice';

/**
 * A new till has nobody's number until somebody looks for a guest on it, and would know no caller. From then on the
 * lists are kept by whoever works with them.
 */
export async function fetchFirstContacts(db: LocalDb): Promise<void> {
  const locationId = readSelectedLocationId(db);
  if (locationId === null || catalogCount(db, 'contact', locationId) > 0) return;
  for (const sync of [refreshCustomersIfStale, syncAddresses, syncDeliveryZones, syncContacts]) {
    const result = await sync(graphqlExecutor, db, locationId);
    if (result.status === 'failed') return log.warn('chiamate: contatti non scaricati', result);
  }
  bumpCatalogVersion();
}
