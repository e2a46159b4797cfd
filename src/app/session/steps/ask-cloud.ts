import { loadAccess, type BusinessAccess } from '../../../accounts/access/business-access';
import { canUseTill } from '../../../accounts/access/till-access';
import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { graphqlExecutor } from '../../../api/execute-graphql';
import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { readLocationHub, readTerminals } from '../../../store/catalogue/readers/tills';
import type { LocationHub } from '../../../store/catalogue/records';
import { resolveLocationId } from '../../../store/identity/current-location';
import type { LocalDb } from '../../../store/local-db';
import { isLocationGone } from '../../../store/session/known-places';
import { readSessionMemory } from '../../../store/session/session-memory';
import type { CatalogueOutcome } from '../choice/automatic-choice';
import { hubMovedAway } from '../choice/hub-choice';
import { onlyOne, type CloudNews } from '../choice/session-choice';
import { noteHubMovedTo } from '../hub/hub-moved';
import { syncCatalogWithinBudget } from './catalogue-download';
import { startBudget, withinBudget } from './within-budget';

type Visit = { access: BusinessAccess | null; catalogue: CatalogueOutcome; message: string | null };

/** What somebody may do at a location, and its catalogue, as fresh as the cloud gives them in time. */
export async function visitLocation(
  db: LocalDb,
  locationId: string,
  businessId: string | null,
  devices: TillDevices,
  budget = startBudget(),
): Promise<Visit> {
  const answer = businessId && (await loadAccess(graphqlExecutor, businessId, locationId));
  const access = answer && answer.businessId === businessId ? answer : null;
  if (access && !canUseTill(access.access)) return { access, catalogue: null, message: null };

  const result = await syncCatalogWithinBudget(db, locationId, devices, budget);
  if (result.status === 'failed') return { access, catalogue: 'failed', message: result.message };
  if (result.status === 'refused') {
    log.warn('sessione: catalogo rifiutato, risposta tutta vuota');
    return { access, catalogue: 'refused', message: 'il server ha risposto un catalogo vuoto: resta quello di prima' };
  }
  return { access, catalogue: 'applied', message: null };
}

/**
 * Brings up to date what the choice of a till depends on. No wait is longer than its budget, so that a device without the
 * network goes on with what it knows. `roster` is the user's current business, once their businesses and locations have been read.
 */
export async function askCloud(
  db: LocalDb,
  devices: TillDevices,
  roster: Promise<string | null>,
  heldAccess: () => BusinessAccess | null,
): Promise<CloudNews> {
  const before = readSessionMemory(db);
  const budget = startBudget();
  const freshBusinessId = await withinBudget(roster, null, budget);
  const rosterIsFresh = freshBusinessId !== null;
  const { businessId, locations, savedLocationId } = readSessionMemory(db);
  const savedId = savedLocationId ?? (rosterIsFresh ? null : before.savedLocationId);
  const workingId = savedId ?? (await withinBudget(resolveLocationId(TILL_CATALOG_DEPS, db), null, budget));

  const unlisted = isLocationGone({ rosterIsFresh, known: locations, savedId: workingId });
  const locationId = unlisted ? onlyOne(locations) : workingId;
  const hubBefore = locationId === null ? null : readLocationHub(db, locationId);
  // A cloud that has said nothing so far gets no second wait.
  const patience = rosterIsFresh ? startBudget() : budget;
  const visit = locationId !== null ? await visitLocation(db, locationId, freshBusinessId, devices, patience) : null;
  if (visit?.catalogue === 'failed') log.warn('sessione: catalogo non aggiornato', visit.message);
  if (locationId !== null && !unlisted) noticeHubMove(db, locationId, hubBefore);

  const held = heldAccess();
  const access =
    visit?.access ??
    (held?.businessId === businessId ? held : null) ??
    (rosterIsFresh ? await loadAccess(graphqlExecutor, businessId) : null);
  const catalogue = visit?.catalogue ?? null;
  return {
    rosterIsFresh,
    online: rosterIsFresh || catalogue === 'applied' || catalogue === 'refused',
    catalogue,
    message: visit?.message ?? null,
    locationId,
    locationGone: unlisted && savedId !== null && locationId === null,
    access: access?.businessId === businessId ? access : null,
  };
}

function noticeHubMove(db: LocalDb, locationId: string, before: LocationHub | null): void {
  const { savedMode, savedTerminalId } = readSessionMemory(db);
  const terminalId = savedMode === 'till' ? savedTerminalId : null;
  const newHubId = hubMovedAway({ before, after: readLocationHub(db, locationId), terminalId });
  if (newHubId === null) return;
  const name = readTerminals(db, locationId).find(({ id }) => id === newHubId)?.name;
  noteHubMovedTo(db, name ?? 'un’altra cassa');
  log.info('sessione: l’hub è passato a un’altra cassa', newHubId);
}
