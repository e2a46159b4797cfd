import { PosCatalogDocument, PosChannelMenuDocument, PosMenuMetaDocument } from '../../../api/operations/catalogue';
import type { CatalogAnswer } from '../../../api/operations/catalogue';
import { PosTableSplitParentsDocument } from '../../../api/operations/floor';
import { PosKnownPermissionKeysDocument } from '../../../api/operations/identity';
import { permissionsInForce, syncLinkedAccounts, writeAccountPermissions } from '../../identity/linked-accounts';
import type { AccountExecutor } from '../../identity/linked-accounts';
import { refreshSessionIdentity } from '../../identity/session-identity-refresh';
import type { LocalDb } from '../../local-db';
import { log } from '../../log';
import { asLocationId } from '../../permissions/ids';
import type { LocationId } from '../../permissions/ids';
import { writeKnownPermissionKeys } from '../../permissions/till-gate';
import { readBusinessId } from '../../settings/session-identity';
import { SETTING_KEYS } from '../../settings/setting-keys';
import { readSetting, writeSetting } from '../../settings/settings';
import { catalogSyncBusy, withCatalogLock } from '../catalogue-lock';
import { bumpCatalogVersion } from '../catalogue-version';
import { fingerprinting } from '../fingerprint';
import { EXTRA_CHANNELS, TILL_CHANNEL } from '../kinds';
import { betweenFrames } from '../pauses';
import { failed } from '../sync-result';
import type { SyncResult } from '../sync-result';
import { applyCatalogue, applyChannelMenu } from './apply-catalogue';
import { splitParentsOf } from './floor-tables';
import { EMITTER_HEADER, RECEIPT_PROVIDER, REGISTER_LAYOUTS } from './location-parts';
import type { LocationPart } from './location-parts';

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
  return withCatalogLock(() => download(executor, db, asLocationId(locationId), onlyIfChanged));
}

async function download(
  executor: AccountExecutor,
  db: LocalDb,
  locationId: LocationId,
  onlyIfChanged: boolean,
): Promise<SyncResult> {
  const businessId = readBusinessId(db) ?? (await refreshSessionIdentity(executor, db));
  if (businessId === null) return failed('business sconosciuto: serve un login riuscito con la rete accesa');

  const { linkedAccounts } = executor;
  const askedBy = linkedAccounts?.activeUserId() ?? null;
  const channelMenu = (channel: (typeof EXTRA_CHANNELS)[number]) =>
    settled(executor.execute(PosChannelMenuDocument, { locationId, channel }));
  const companions = Promise.all([
    settled(executor.execute(PosMenuMetaDocument, { locationId })),
    settled(executor.execute(PosTableSplitParentsDocument, { locationId })),
    channelMenu('takeaway'),
    channelMenu('delivery'),
    settled(executor.execute(RECEIPT_PROVIDER.document, { locationId })),
    settled(executor.execute(EMITTER_HEADER.document, { locationId })),
    settled(executor.execute(REGISTER_LAYOUTS.document, { locationId })),
  ]);
  const knownKeys = settled(executor.execute(PosKnownPermissionKeysDocument));

  try {
    const answer = await executor.execute(PosCatalogDocument, { locationId, businessId, channel: TILL_CHANNEL });
    if (!looksLikeARealCatalogue(answer)) return { status: 'refused' };

    if (linkedAccounts) {
      if (askedBy !== null) writeAccountPermissions(db, askedBy, locationId, answer.myPermissions);
      void syncLinkedAccounts(db, locationId, businessId, linkedAccounts);
    }
    const known = await knownKeys;
    if (known.ok) writeKnownPermissionKeys(db, known.answer.knownPermissionKeys);

    const parts = await companions;
    const content = [answer, ...parts.map((part) => (part.ok ? part.answer : null))];
    const fingerprint = `${locationId}|${await betweenFrames(fingerprinting(content))}`;
    const isUnchanged = readSetting(db, SETTING_KEYS.catalogFingerprint) === fingerprint;
    if (onlyIfChanged && isUnchanged) return { status: 'unchanged' };

    const [meta, splitParents, takeaway, delivery, receiptProvider, emitterHeader, registerLayouts] = parts;
    if (!meta.ok) log.warn('catalogo: nomi interni, colori e portate non aggiornati', meta.error);
    if (!splitParents.ok) log.warn('catalogo: struttura dei tavoli divisi non letta', splitParents.error);
    const knownMeta = meta.ok ? meta.answer : null;
    await applyCatalogue(
      db,
      locationId,
      answer,
      knownMeta,
      splitParents.ok ? splitParentsOf(splitParents.answer) : null,
      () => permissionsInForce(db, locationId, linkedAccounts, askedBy, answer.myPermissions),
    );
    writePart(db, locationId, RECEIPT_PROVIDER, receiptProvider);
    writePart(db, locationId, EMITTER_HEADER, emitterHeader);
    writePart(db, locationId, REGISTER_LAYOUTS, registerLayouts);
    for (const [channel, menu] of [
      ['takeaway', takeaway],
      ['delivery', delivery],
    ] as const) {
      if (menu.ok) await applyChannelMenu(db, locationId, channel, menu.answer, knownMeta);
      else log.warn(`catalogo: listino ${channel} non aggiornato`, menu.error);
    }
    if (!isUnchanged) writeSetting(db, SETTING_KEYS.catalogFingerprint, fingerprint);
    bumpCatalogVersion();
    return { status: 'applied', summary: summaryOf(answer) };
  } catch (error) {
    return failed(error);
  }
}

type Settled<Answer> = { ok: true; answer: Answer } | { ok: false; error: unknown };

const settled = <Answer>(request: Promise<Answer>): Promise<Settled<Answer>> =>
  request.then(
    (answer) => ({ ok: true, answer }),
    (error: unknown) => ({ ok: false, error }),
  );

function writePart<Answer>(db: LocalDb, locationId: string, part: LocationPart<Answer>, result: Settled<Answer>): void {
  if (result.ok) part.write(db, locationId, result.answer);
  else log.warn(part.warning, result.error);
}

/** A server in trouble may answer with empty lists: a till that believed it could sell nothing. */
export const looksLikeARealCatalogue = (answer: CatalogAnswer) =>
  [answer.menu.menus, answer.departments, answer.orderVatRates, answer.floorsWithTables, answer.unassignedTables].some(
    (list) => list.length > 0,
  );

function summaryOf({ menu: { menus }, floorsWithTables, unassignedTables, fiscalPrinters }: CatalogAnswer): string {
  const productIds = new Set<string>();
  for (const { categories } of menus) {
    for (const category of categories) {
      for (const { products } of [category, ...category.subCategories])
        for (const { id } of products) productIds.add(id);
    }
  }
  const tables = floorsWithTables.reduce((count, floor) => count + floor.tables.length, unassignedTables.length);
  return `${productIds.size} prodotti, ${tables} tavoli, ${menus.length} menu, ${fiscalPrinters.length} RT`;
}
