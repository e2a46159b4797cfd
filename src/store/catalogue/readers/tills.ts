import type { LocalDb } from '../../local-db';
import { isHandheldDevice, readTerminalClaimLost } from '../../settings/session-choice';
import { readCatalog, readCatalogAs } from '../catalogue-store';
import type { CatalogTerminal } from '../records';

export const readTerminals = (db: LocalDb, locationId: string): readonly CatalogTerminal[] =>
  readCatalogAs(db, 'terminal', locationId, 'tills', (terminals) =>
    terminals.map((terminal) => ({
      ...terminal,
      requireCardOutcome: terminal.requireCardOutcome !== false,
      amountExchangeMode: terminal.amountExchangeMode === 'cloud' ? 'cloud' : 'ecr17',
      autoOpenDrawer: terminal.autoOpenDrawer !== false,
      cardCloudDeviceId: terminal.cardCloudDeviceId ?? null,
      cardCloudDevice: terminal.cardCloudDevice ?? null,
    })),
  );

export const readCardTerminals = (db: LocalDb, locationId: string) => readCatalog(db, 'cardTerminal', locationId);

export const readLocationHub = (db: LocalDb, locationId: string) =>
  readCatalog(db, 'locationHub', locationId)[0] ?? null;

/** Whether this till drives the fiscal printers without a till. A handheld has its mother till's id, not its duties. */
export const iAmFiscalHub = (db: LocalDb, locationId: string, terminalId: string) =>
  isHub(db, locationId, terminalId, 'fiscalHubTerminalId');

/** Whether it is this device that does so: another may have taken the till from it. */
export const isFiscalHubDevice = (db: LocalDb, locationId: string, terminalId: string) =>
  iAmFiscalHub(db, locationId, terminalId) && !readTerminalClaimLost(db);

/** Whether this till prints the kitchen tickets that the cloud sends. */
export const isOrderTicketHubTerminal = (db: LocalDb, locationId: string, terminalId: string) =>
  isHub(db, locationId, terminalId, 'orderTicketHubTerminalId');

const isHub = (
  db: LocalDb,
  locationId: string,
  terminalId: string,
  duty: 'fiscalHubTerminalId' | 'orderTicketHubTerminalId',
) => !isHandheldDevice(db) && readLocationHub(db, locationId)?.[duty] === terminalId;
