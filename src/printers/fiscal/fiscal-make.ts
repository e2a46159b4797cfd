import type { LocalDb } from '../../store/local-db';
import type { SerialLink } from '../transports/serial-link';
import type { FiscalAdapter } from './fiscal-adapter';
import type { FiscalConnection } from './printer-config';
import type { RtInfo } from './readings/records';

export interface AdapterCapabilities {
  restart: boolean;
  health: boolean;
  info: boolean;
  configure: boolean;
  digitalCopy: boolean;
  settings: boolean;
  zReport: boolean;
  ereceiptOutcomes: boolean;
}

/** When a printer is asked for a document's digital copy. */
export interface DigitalCopySchedule {
  firstDelayMs: number;
  /** The waits after each answer that was of no use yet. */
  retryDelaysMs: readonly number[];
}

/** What a driver needs of the till that it runs on. */
export interface DrivingTill {
  db: LocalDb;
  /** To a printer built into the till. */
  createSerialLink(): SerialLink;
}

/** What the till has to know of a make of fiscal printers before it can work with one. */
export interface FiscalMake {
  /** As people call it. */
  name: string;
  /** A new driver for one conversation; null for a way to connect that the make doesn't have. */
  drivers: Record<FiscalConnection, ((till: DrivingTill) => FiscalAdapter) | null>;
  /** Where it listens on the network unless somebody has set another. */
  port: number;
  /** A driver may still lack an operation, as the one of the built-in printer does. */
  capabilities: AdapterCapabilities;
  /** What its readings leave out. */
  infoNotes: Partial<Record<keyof RtInfo, string>>;

  digitalCopies: DigitalCopySchedule;
  /** Whether its documents may wait in the printer for the e-receipt service, as when the internet is gone. */
  keepsCopiesToSend: boolean;
  /** Whether the till can check it against the ledger, and close its day by itself. */
  closedByTill: boolean;
  /** Whether it tells, after a refusal, if it issued something all the same. */
  tellsFateOfRefused: boolean;
  /** Whether a void that it refuses as made already is the one that was sent before, whoever sent it. */
  provesEarlierVoid: boolean;
  /** Whether silence may mean that somebody changes its settings. One that is often silent for a moment keeps them. */
  rechecksAfterSilence: boolean;
}
