import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { isCatalogueInPart, syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { failed, isToAskAgain, messageOf, type SyncResult } from '../../store/catalogue/sync-result';
import { syncCustomers } from '../../store/catalogue/syncs/sync-customers';
import { syncAddresses, syncContacts, syncDeliveryZones } from '../../store/catalogue/syncs/sync-lists';
import { syncTerminalRouting } from '../../store/catalogue/syncs/sync-terminal-routing';
import type { AccountExecutor } from '../../store/identity/linked-accounts';
import type { LocalDb } from '../../store/local-db';
import { readSelectedTerminalId } from '../../store/settings/session-choice';
import type { SyncEngine } from '../engine/sync-engine';
import { currentLinkState } from '../link-state';
import { noteOrdersTouched } from '../outbox/orders-touched';
import { announceManualSync, type LayoutOutcome } from './layout-listeners';
import { pullOpenOrders } from './pull-orders';
import { pullUnknownPayments } from './unknown-payments';

export interface ManualSyncResult {
  /** False when the till has kept something as it was: it has to be asked for again. */
  ok: boolean;
  /** Whether the long lists came, too, or weren't asked for. */
  hasLists: boolean;
  /** What to tell the person who asked for the sync. */
  message: string | null;
  layout: LayoutOutcome | null;
}

/** The same for whoever has a button for it, with everything that it needs of the rest of the till. */
export type SyncEverything = (
  db: LocalDb,
  engine: SyncEngine,
  locationId: string,
) => Promise<Pick<ManualSyncResult, 'message' | 'layout'>>;

export type RefreshedEngine = Pick<SyncEngine, 'kick' | 'noteServerReached'>;

/** What a manual sync needs of the rest of the till. */
export interface ManualSyncServices {
  executor: AccountExecutor;
  /** Has the device's print service take up the jobs that wait for what the sync has brought. */
  resumePrintJobs(): Promise<{ ok: boolean; error?: string }>;
}

const CUSTOMER_SYNCS = [
  { sync: syncCustomers, warning: 'sincronizza: clienti non aggiornati' },
  { sync: syncContacts, warning: 'sincronizza: contatti non aggiornati' },
  { sync: syncAddresses, warning: 'sincronizza: indirizzi non aggiornati' },
  { sync: syncDeliveryZones, warning: 'sincronizza: zone di consegna non aggiornate' },
];

/**
 * Brings everything that the till reads from the cloud up to date. No step waits for another to succeed. Nobody waits for
 * one that goes on behind the screens: it writes no catalogue that is the same, and may leave out the long lists.
 */
export async function syncEverything(
  db: LocalDb,
  engine: RefreshedEngine,
  locationId: string,
  { executor, resumePrintJobs }: ManualSyncServices,
  { onlyIfChanged = false, withLists = true } = {},
): Promise<ManualSyncResult> {
  engine.kick();
  const catalogue = await outcomeOf(() => syncCatalog(executor, db, locationId, { onlyIfChanged }));
  const message = catalogueProblem(catalogue);

  const terminalId = readSelectedTerminalId(db);
  const routing =
    terminalId !== null && (await outcomeOf(() => syncTerminalRouting(executor, db, locationId, terminalId)));
  if (routing) warnOfFailure('sincronizza: instradamento comande non aggiornato', routing);

  const isCatalogueNew = catalogue.status === 'applied';
  if (isCatalogueNew || (routing && routing.status === 'applied')) await resume(resumePrintJobs);

  const hasCatalogue = message === null && catalogue.status !== 'busy' && !isCatalogueInPart(db);
  const isComplete = hasCatalogue && (!routing || !isToAskAgain(routing));
  let hasLists = true;
  for (const { sync, warning } of withLists ? CUSTOMER_SYNCS : []) {
    const list = await outcomeOf(() => sync(executor, db, locationId));
    warnOfFailure(warning, list);
    hasLists &&= !isToAskAgain(list);
  }
  await refreshFromServer(db, engine, locationId, executor);
  return {
    ok: isComplete && hasLists,
    hasLists,
    message,
    layout: isCatalogueNew ? layoutOutcome() : null,
  };
}

/** Sends what waits and reads the open orders. It never fails. */
export async function refreshFromServer(
  db: LocalDb,
  engine: RefreshedEngine,
  locationId: string,
  executor: GraphqlExecutor = graphqlExecutor,
): Promise<void> {
  engine.kick();
  // A handheld has its orders from its mother till: the cloud may not know yet what was just taken at the table.
  if (currentLinkState() === 'mother') return;
  try {
    const { applied, skipped, closed } = await pullOpenOrders(executor, db, locationId);
    await pullUnknownPayments(executor, db, locationId);
    engine.noteServerReached(true);
    noteOrdersTouched([...applied, ...closed]);
    log.info(
      'aggiornamento dal server',
      `${applied.length} applicati`,
      `${skipped.length} saltati`,
      `${closed.length} chiusi`,
    );
  } catch (error) {
    log.warn('aggiornamento dal server non riuscito', error);
  }
}

const outcomeOf = (sync: () => Promise<SyncResult>): Promise<SyncResult> => sync().catch(failed);

function warnOfFailure(warning: string, result: SyncResult): void {
  if (result.status === 'failed') log.warn(warning, result.message);
}

function catalogueProblem(result: SyncResult): string | null {
  if (result.status === 'refused') {
    log.warn('sincronizza: catalogo rifiutato, risposta tutta vuota');
    return 'Il server ha risposto un catalogo vuoto: resta quello di prima';
  }
  warnOfFailure('sincronizza: catalogo non aggiornato', result);
  return result.status === 'failed' ? `Catalogo non aggiornato: ${result.message}` : null;
}

async function resume(resumePrintJobs: ManualSyncServices['resumePrintJobs']): Promise<void> {
  const answer = await resumePrintJobs().catch((error: unknown) => ({ ok: false, error: messageOf(error) }));
  if (!answer.ok) log.warn('sincronizza: job in attesa non ripresi', answer.error);
}

function layoutOutcome(): LayoutOutcome | null {
  try {
    return announceManualSync();
  } catch (error) {
    log.warn('sincronizza: layout della cassa non riletto', error);
    return null;
  }
}
