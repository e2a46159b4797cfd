import { serverAnswered, type GraphqlExecutor, type OperationDocument } from '../../../api/graphql-executor';
import { PosCatalogDocument, PosMenuMetaDocument, type CatalogAnswer } from '../../../api/operations/menu/catalogue';
import { PosChannelMenuDocument } from '../../../api/operations/menu/channel-menu';
import { PosTableSplitParentsDocument } from '../../../api/operations/orders/floor';
import { PosKnownPermissionKeysDocument } from '../../../api/operations/tills/identity';
import { log } from '../../../platform/log';
import {
  permissionsInForce,
  syncLinkedAccounts,
  writeAccountPermissions,
  type AccountExecutor,
  type LinkedAccounts,
} from '../../identity/linked-accounts';
import { refreshSessionIdentity } from '../../identity/session-identity-refresh';
import type { LocalDb } from '../../local-db';
import { writeActivePermissions } from '../../permissions/active-permissions';
import { asLocationId, type LocationId } from '../../permissions/ids';
import { writeKnownPermissionKeys } from '../../permissions/till-gate';
import { readBusinessId } from '../../settings/session-identity';
import { SETTING_KEYS } from '../../settings/setting-keys';
import { readSetting, writeSetting } from '../../settings/settings';
import { catalogSyncBusy, withCatalogLock } from '../catalogue-lock';
import { fingerprinting } from '../fingerprint';
import { EXTRA_CHANNELS, TILL_CHANNEL, type PosChannel } from '../kinds';
import { betweenFrames } from '../pauses';
import { failed, isFinal, type SyncResult } from '../sync-result';
import { applyCatalogue, applyChannelMenu } from './apply-catalogue';
import { splitParentsOf, startFloorQuestion, writeFloorTables, type SplitParents } from './floor-tables';
import { EMITTER_HEADER, RECEIPT_PROVIDER, REGISTER_LAYOUTS, type LocationPart } from './location-parts';

/**
 * Brings the location's catalogue onto the till. With `onlyIfChanged` it waits for no other download and writes nothing
 * when the last one brought the same.
 */
export async function syncCatalog(
  executor: AccountExecutor,
  db: LocalDb,
  locationId: string,
  { onlyIfChanged = false } = {},
): Promise<SyncResult> {
  if (onlyIfChanged && catalogSyncBusy()) return { status: 'busy' };
  return withCatalogLock(() => download(executor, db, asLocationId(locationId), onlyIfChanged).catch(failed));
}

async function download(
  executor: AccountExecutor,
  db: LocalDb,
  locationId: LocationId,
  onlyIfChanged: boolean,
): Promise<SyncResult> {
  const businessId = readBusinessId(db) ?? (await refreshSessionIdentity(executor, db));
  if (businessId === null) return failed('business sconosciuto: serve un login riuscito con la rete accesa');

  const renewAccounts = (accounts: LinkedAccounts) =>
    syncLinkedAccounts(db, locationId, businessId, accounts).catch((error: unknown) =>
      log.warn('account: permessi non salvati', error),
    );
  const { linkedAccounts } = executor;
  const askedBy = linkedAccounts?.activeUserId() ?? null;
  const isFloorNews = startFloorQuestion(db, locationId);
  const companions = askCompanions(executor, locationId);
  const knownKeys = settled(executor.execute(PosKnownPermissionKeysDocument));
  try {
    const answer = await executor.execute(
      PosCatalogDocument,
      { locationId, businessId, channel: TILL_CHANNEL },
      // Without it the permissions are those of all the locations where the account works.
      { headers: { 'x-location-id': locationId } },
    );
    if (!looksLikeARealCatalogue(answer)) return { status: 'refused' };

    if (linkedAccounts) {
      if (askedBy !== null) writeAccountPermissions(db, askedBy, locationId, answer.myPermissions);
      void renewAccounts(linkedAccounts);
    }
    const known = await knownKeys;
    if (known.ok) writeKnownPermissionKeys(db, known.answer.knownPermissionKeys);

    const parts = await companions;
    const content = [answer, ...Object.values(parts).map((part) => (part.ok ? part.answer : null))];
    const isWhole = Object.values(parts).every((part) => part.ok || isFinal(part.error));
    const fingerprint = `${locationId}|${await betweenFrames(fingerprinting(content))}${isWhole ? '' : IN_PART}`;
    const isUnchanged = readSetting(db, SETTING_KEYS.catalogFingerprint) === fingerprint;
    if (onlyIfChanged && isUnchanged) return { status: 'unchanged' };

    await writeDownload(db, locationId, answer, parts, (splitParents, syncedAt) => {
      const keys = permissionsInForce(db, locationId, linkedAccounts, askedBy, answer.myPermissions);
      writeActivePermissions(db, locationId, keys, syncedAt);
      if (isFloorNews()) writeFloorTables(db, locationId, answer, splitParents, syncedAt);
    });
    if (!isUnchanged) writeSetting(db, SETTING_KEYS.catalogFingerprint, fingerprint);
    return { status: 'applied', summary: summaryOf(answer) };
  } catch (error) {
    // Whoever has lost the location gets no catalogue for it: their rights tell.
    if (linkedAccounts && serverAnswered(error)) await renewAccounts(linkedAccounts);
    return failed(error);
  }
}

const IN_PART = '|in part';

/** The last download lacked something that the next one may bring, such as the takeaway menu. */
export const isCatalogueInPart = (db: LocalDb): boolean =>
  readSetting(db, SETTING_KEYS.catalogFingerprint)?.endsWith(IN_PART) === true;

type Settled<Answer> = { ok: true; answer: Answer } | { ok: false; error: unknown };

const settled = <Answer>(request: Promise<Answer>): Promise<Settled<Answer>> =>
  request.then(
    (answer) => ({ ok: true, answer }),
    (error: unknown) => ({ ok: false, error }),
  );

/** What is asked beside the catalogue itself. Each may fail alone; the fingerprint takes them in this order. */
async function askCompanions(executor: GraphqlExecutor, locationId: string) {
  const ask = <Answer>(document: OperationDocument<Answer, { locationId: string }>) =>
    settled(executor.execute(document, { locationId }));
  const askMenu = (channel: PosChannel) => settled(executor.execute(PosChannelMenuDocument, { locationId, channel }));
  const [meta, splitParents, takeaway, delivery, receiptProvider, emitterHeader, registerLayouts] = await Promise.all([
    ask(PosMenuMetaDocument),
    ask(PosTableSplitParentsDocument),
    askMenu('takeaway'),
    askMenu('delivery'),
    ask(RECEIPT_PROVIDER.document),
    ask(EMITTER_HEADER.document),
    ask(REGISTER_LAYOUTS.document),
  ]);
  return { meta, splitParents, takeaway, delivery, receiptProvider, emitterHeader, registerLayouts };
}

async function writeDownload(
  db: LocalDb,
  locationId: string,
  answer: CatalogAnswer,
  parts: Awaited<ReturnType<typeof askCompanions>>,
  writeRest: (splitParents: SplitParents | null, syncedAt: string) => void,
): Promise<void> {
  const meta = answerOr(parts.meta, 'catalogo: nomi interni, colori e portate non aggiornati');
  const splitTables = answerOr(parts.splitParents, 'catalogo: struttura dei tavoli divisi non letta');
  const splitParents = splitTables && splitParentsOf(splitTables);
  await applyCatalogue(db, locationId, answer, meta, (syncedAt) => writeRest(splitParents, syncedAt));
  writePart(db, locationId, RECEIPT_PROVIDER, parts.receiptProvider);
  writePart(db, locationId, EMITTER_HEADER, parts.emitterHeader);
  writePart(db, locationId, REGISTER_LAYOUTS, parts.registerLayouts);
  for (const channel of EXTRA_CHANNELS) {
    const menu = answerOr(parts[channel], `catalogo: listino ${channel} non aggiornato`);
    if (menu) await applyChannelMenu(db, locationId, channel, menu, meta);
  }
}

function writePart<Answer>(db: LocalDb, locationId: string, part: LocationPart<Answer>, result: Settled<Answer>): void {
  const answer = answerOr(result, part.warning);
  if (answer) part.write(db, locationId, answer);
}

/** Null after the warning when the answer never came. */
function answerOr<Answer>(result: Settled<Answer>, warning: string): Answer | null {
  if (result.ok) return result.answer;
  log.warn(warning, result.error);
  return null;
}

/** A server in trouble may answer with empty lists: a till that believed it could sell nothing. */
export const looksLikeARealCatalogue = (answer: CatalogAnswer) =>
  [answer.menu.menus, answer.departments, answer.orderVatRates, answer.floorsWithTables, answer.unassignedTables].some(
    (list) => list.length > 0,
  );

function summaryOf({ menu: { menus }, floorsWithTables, unassignedTables, fiscalPrinters }: CatalogAnswer): string {
  const categories = menus.flatMap((menu) => menu.categories).flatMap((top) => [top, ...top.subCategories]);
  const productIds = new Set(categories.flatMap(({ products }) => products.map(({ id }) => id)));
  const tables = floorsWithTables.reduce((count, floor) => count + floor.tables.length, unassignedTables.length);
  return `${productIds.size} prodotti, ${tables} tavoli, ${menus.length} menu, ${fiscalPrinters.length} RT`;
}
