import type { LocalDb } from '../../local-db';
import { isHandheldDevice } from '../../settings/session-choice';
import { readCatalog, readCatalogAs } from '../catalogue-store';
import { openCredentials } from '../printer-credentials';
import type { CatalogFiscalPrinter, CatalogPrinter, CatalogTerminalRoute } from '../records';
import { byNumber } from './by-number';
import { iAmFiscalHub } from './tills';

export const readPrinters = (db: LocalDb, locationId: string): readonly CatalogPrinter[] =>
  readCatalogAs(db, 'printer', locationId, 'printers', (printers) =>
    printers.map((printer) => ({ ...printer, autoOpenDrawer: printer.autoOpenDrawer === true })),
  );

/** With the passwords of networked printers readable: nothing of `httpXmlOptions` may reach a log or a screen. */
export const readFiscalPrinters = (db: LocalDb, locationId: string): readonly CatalogFiscalPrinter[] =>
  readCatalogAs(db, 'fiscalPrinter', locationId, 'fiscal printers', (printers) =>
    byNumber('priority')(
      printers.map((printer) => ({
        ...printer,
        terminalId: printer.terminalId ?? null,
        httpXmlOptions: openCredentials(printer.httpXmlOptions),
      })),
    ),
  );

export const readTerminalRoutes = (db: LocalDb, locationId: string) =>
  readCatalog(db, 'terminalPrinterDepartment', locationId);

export const drivesFiscalPrinter = (
  till: { terminalId: string; isFiscalHub: boolean },
  printer: Pick<CatalogFiscalPrinter, 'terminalId'>,
) => printer.terminalId === till.terminalId || (till.isFiscalHub && printer.terminalId === null);

export function printersIDrive(db: LocalDb, locationId: string, terminalId: string): CatalogFiscalPrinter[] {
  if (isHandheldDevice(db)) return [];
  const till = { terminalId, isFiscalHub: iAmFiscalHub(db, locationId, terminalId) };
  return readFiscalPrinters(db, locationId).filter((printer) => drivesFiscalPrinter(till, printer));
}

/** The ticket printers that this till sends to: all of them until it has been told its routes. */
export function printersInUse<Printer extends { id: string }>({
  printers,
  routes,
  terminalId,
  routingKnown,
}: {
  printers: readonly Printer[];
  routes: readonly Pick<CatalogTerminalRoute, 'terminalId' | 'printerId'>[];
  terminalId: string;
  routingKnown: boolean;
}): Printer[] {
  if (!routingKnown) return [...printers];
  const routed = new Set(routes.filter((route) => route.terminalId === terminalId).map((route) => route.printerId));
  return printers.filter(({ id }) => routed.has(id));
}
