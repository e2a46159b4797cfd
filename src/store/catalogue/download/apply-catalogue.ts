import type { CatalogAnswer, MenuMetaAnswer, ServerFiscalPrinter } from '../../../api/operations/menu/catalogue';
import type { ServerChannelMenu } from '../../../api/operations/menu/channel-menu';
import type { LocalDb } from '../../local-db';
import { houseInstant } from '../../server-clock';
import { noteFormerHub } from '../../settings/former-hubs';
import { readCatalog } from '../catalogue-store';
import { catalogKindFor, TILL_CHANNEL, type PosChannel } from '../kinds';
import { betweenFrames, type Pausable } from '../pauses';
import { sealCredentials } from '../printer-credentials';
import { readLocationHub } from '../readers/tills';
import type { CatalogKind, CatalogRecords } from '../records';
import { prepareReplacement, type CatalogueRow, type Replacement } from '../replacement';
import { flatteningStorefront } from './flatten-storefront';
import { courseMarkersFromMeta, storedMenuMeta } from './menu-meta';

/**
 * Writes the menu for the tables and everything else that the till knows of its location, in one transaction. What has
 * to be written is found out before it begins, but for what only that moment can tell: `writeRest` writes that.
 */
export async function applyCatalogue(
  db: LocalDb,
  locationId: string,
  answer: CatalogAnswer,
  meta: MenuMetaAnswer | null,
  writeRest: (syncedAt: string) => void,
): Promise<void> {
  const replacements = await betweenFrames(prepareCatalogue(db, locationId, answer, meta));
  db.transaction(() => {
    const syncedAt = houseInstant();
    const hubBefore = readLocationHub(db, locationId)?.fiscalHubTerminalId ?? null;
    for (const replacement of replacements) replacement.write(syncedAt);
    const hub = readLocationHub(db, locationId)?.fiscalHubTerminalId ?? null;
    if (hubBefore !== null && hubBefore !== hub) noteFormerHub(db, locationId, hubBefore);
    writeRest(syncedAt);
  });
}

/** Writes the menu of a channel that has one of its own. */
export async function applyChannelMenu(
  db: LocalDb,
  locationId: string,
  channel: PosChannel,
  { menu }: { menu: ServerChannelMenu },
  meta: MenuMetaAnswer | null,
): Promise<void> {
  const replacements = await betweenFrames(prepareMenu(db, locationId, channel, menu, meta));
  db.transaction(() => {
    const syncedAt = houseInstant();
    for (const replacement of replacements) replacement.write(syncedAt);
  });
}

function* prepareMenu(
  db: LocalDb,
  locationId: string,
  channel: PosChannel,
  menu: ServerChannelMenu,
  meta: MenuMetaAnswer | null,
): Pausable<Replacement[]> {
  const known = meta ?? storedMenuMeta(db, locationId, channel);
  const { menus, categories, products } = yield* flatteningStorefront(menu, known);
  return [
    yield* prepareReplacement(db, catalogKindFor('menu', channel), locationId, rowsById(menus)),
    yield* prepareReplacement(db, catalogKindFor('category', channel), locationId, rowsById(categories)),
    yield* prepareReplacement(db, catalogKindFor('product', channel), locationId, rowsById(products)),
  ];
}

function* prepareCatalogue(
  db: LocalDb,
  locationId: string,
  answer: CatalogAnswer,
  meta: MenuMetaAnswer | null,
): Pausable<Replacement[]> {
  const prepare = <Kind extends CatalogKind>(kind: Kind, rows: CatalogueRow<Kind>[]) =>
    prepareReplacement(db, kind, locationId, rows);
  const { cover } = answer.menu;
  return [
    ...(yield* prepareMenu(db, locationId, TILL_CHANNEL, answer.menu, meta)),
    yield* prepare('cover', cover ? rowsById([toCatalogCover(cover)]) : []),
    yield* prepare('department', rowsById(answer.departments)),
    yield* prepare(
      'vatRate',
      answer.orderVatRates.map((payload) => ({ id: String(payload.basisPoints), payload })),
    ),
    yield* prepare('terminal', rowsById(answer.terminals)),
    yield* prepare(
      'productDepartment',
      answer.locationProductDepartments.map((payload) => ({
        id: `${payload.productId}:${payload.departmentId}`,
        payload,
      })),
    ),
    yield* prepare('locationHub', answer.locationHub ? rowsById([toLocationHub(answer.locationHub)]) : []),
    yield* prepare('cardTerminal', rowsById(answer.poses)),
    yield* prepare('printer', rowsById(answer.printers)),
    yield* prepare('fiscalPrinter', rowsById(withSealedCredentials(db, locationId, answer.fiscalPrinters))),
    // Without the meta nobody knows today's markers: those of the last download stay.
    ...(meta ? [yield* prepare('courseMarker', rowsById(courseMarkersFromMeta(meta)))] : []),
  ];
}

const rowsById = <Payload extends { id: string }>(payloads: readonly Payload[]) =>
  payloads.map((payload) => ({ id: payload.id, payload }));

const toCatalogCover = ({ id, name, price }: NonNullable<ServerChannelMenu['cover']>): CatalogRecords['cover'] => ({
  id,
  name,
  priceCents: price.priceCents,
  vatRatePercent: price.vatRate,
});

const toLocationHub = (hub: NonNullable<CatalogAnswer['locationHub']>): CatalogRecords['locationHub'] => ({
  ...hub,
  fiscalHubTerminalId: hub.fiscalHubTerminalId ?? null,
  orderTicketHubTerminalId: hub.orderTicketHubTerminalId ?? null,
  webCashTerminalId: hub.webCashTerminalId ?? null,
});

function withSealedCredentials(
  db: LocalDb,
  locationId: string,
  printers: readonly ServerFiscalPrinter[],
): ServerFiscalPrinter[] {
  const stored = new Map(readCatalog(db, 'fiscalPrinter', locationId).map((printer) => [printer.id, printer]));
  return printers.map((printer) => ({
    ...printer,
    httpXmlOptions: sealCredentials(printer.httpXmlOptions, stored.get(printer.id)?.httpXmlOptions ?? null),
  }));
}
