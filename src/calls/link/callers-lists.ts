import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { steadyNow } from '../../platform/steady-clock';
import { recognizeCaller } from '../../store/calls/callers';
import { refreshCustomersIfStale } from '../../store/catalogue/syncs/sync-customers';
import { syncAddresses, syncContacts, syncDeliveryZones } from '../../store/catalogue/syncs/sync-lists';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId } from '../../store/settings/session-choice';

/** A phone in somebody's apron comes and goes all evening. */
const LINKED_AGAIN_MS = 600_000;
/** A telephone may ring several times for one who was written down a moment ago. */
const JUST_ASKED_MS = 60_000;

let refreshedMs = -Infinity;

/** Another till may have written a guest down since this one has asked. */
export async function refreshCallers(cloud: GraphqlExecutor, db: LocalDb): Promise<void> {
  if (steadyNow() - refreshedMs > LINKED_AGAIN_MS) await download(cloud, db);
}

/** Whoever looks at the call sees the name as soon as it is there. */
export async function lookUpAgain(cloud: GraphqlExecutor, db: LocalDb, phoneNumber: string): Promise<void> {
  const locationId = readSelectedLocationId(db);
  if (!phoneNumber || locationId === null || recognizeCaller(db, locationId, phoneNumber).customerId) return;
  await download(cloud, db, JUST_ASKED_MS);
}

async function download(cloud: GraphqlExecutor, db: LocalDb, customersMayBeOldMs?: number): Promise<void> {
  const locationId = readSelectedLocationId(db);
  if (locationId === null) return;
  const refreshCustomers = () => refreshCustomersIfStale(cloud, db, locationId, undefined, customersMayBeOldMs);
  // A contact says who is calling, long before a list of twenty thousand customers is there.
  for (const refresh of [syncContacts, refreshCustomers, syncAddresses, syncDeliveryZones]) {
    const result = await refresh(cloud, db, locationId);
    if (result.status === 'failed') return log.warn('chiamate: contatti non scaricati', result);
  }
  refreshedMs = steadyNow();
}
