import type { RtClosure } from '../../print/closure/create-closure';
import { DEFAULT_JOB_AGE_WINDOW_MINUTES } from '../../print/fiscal/job-age';
import type { PrintStack } from '../../print/stack/print-stack';
import {
  printersIDrive,
  printersInUse,
  readPrinters,
  readTerminalRoutes,
} from '../../store/catalogue/readers/printers';
import { isFiscalHubDevice } from '../../store/catalogue/readers/tills';
import type { CatalogFiscalPrinter, CatalogPrinter } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import type { IotHubService } from '../iot/iot-hub-service';

type OfTheStack =
  | 'queue'
  | 'ledger'
  | 'fiscal'
  | 'printerReadings'
  | 'rtSettingAlerts'
  | 'receipts'
  | 'dayCloseObstacle'
  | 'fiscalTrouble';

interface Till {
  readonly db: LocalDb;
  readonly locationId: string;
  readonly terminalId: string;
  publish: IotHubService['publish'];
  /** Has the outbox send soon. */
  kick?(): void;
  /** The cloud has another catalogue. */
  onCatalogChanged(): void;
}

/** The till and its running print stack, for everybody who steers them from outside. */
export interface HubDeps extends Till, Pick<PrintStack, OfTheStack> {
  /** Whether the cloud takes this till for the location's hub, as it said when the till last connected. */
  readonly isHub: boolean;
  isFiscalHub(): boolean;
  /** Those that this till drives, read anew each time. */
  readonly fiscalPrinters: readonly CatalogFiscalPrinter[];
  /** The ticket printers in use on this till, read anew each time. */
  readonly printers: readonly CatalogPrinter[];
  readonly jobWindowMinutes: number;
  now(): Date;
  readonly closure?: RtClosure;
}

export function createHubDeps(till: Till, stack: PrintStack): HubDeps {
  const { db, locationId, terminalId } = till;
  const {
    queue,
    ledger,
    fiscal,
    printerReadings,
    rtSettingAlerts,
    receipts,
    closure,
    dayCloseObstacle,
    fiscalTrouble,
  } = stack;
  return {
    ...till,
    queue,
    ledger,
    fiscal,
    printerReadings,
    rtSettingAlerts,
    receipts,
    dayCloseObstacle,
    fiscalTrouble,
    ...(closure && { closure }),
    isHub: false,
    isFiscalHub: () => isFiscalHubDevice(db, locationId, terminalId),
    get fiscalPrinters() {
      return printersIDrive(db, locationId, terminalId);
    },
    get printers() {
      return printersInUse({
        printers: readPrinters(db, locationId),
        routes: readTerminalRoutes(db, locationId),
        terminalId,
        routingKnown: readSetting(db, SETTING_KEYS.routingSyncedAt) !== null,
      });
    },
    jobWindowMinutes: DEFAULT_JOB_AGE_WINDOW_MINUTES,
    now: houseNow,
  };
}

export const withRole = (hub: HubDeps, isHub: boolean): HubDeps => ({
  ...hub,
  isHub,
  get fiscalPrinters() {
    return hub.fiscalPrinters;
  },
  get printers() {
    return hub.printers;
  },
});
