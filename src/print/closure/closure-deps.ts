import type { RtReconciliationInputRow, ServerRtDocument } from '../../api/operations/payments/receipts';
import type { FiscalVendor } from '../../printers/fiscal/printer-config';
import type { RtCounters } from '../../printers/fiscal/readings/records';
import type { LocalDb } from '../../store/local-db';
import type { CountedZ } from '../fiscal/operations/counted-z';
import type { WantedZ } from '../fiscal/operations/wanted-z';
import type { ReconciliationInput, ReconciliationResult } from '../reconciliation/reconciliation';

/** What the back office wants of the location. `time` is HH:MM by the printers' clock. */
export interface ClosureSetting {
  enabled: boolean;
  time: string;
}

/** What the closure asks of the cloud, and tells it. */
export interface ClosureServer {
  autoZClosure(locationId: string): Promise<ClosureSetting>;
  /** A document as the public link shows it; null when nothing can be read there. */
  documentContent(locationId: string, url: string): Promise<ServerRtDocument | null>;
  report(locationId: string, rows: readonly RtReconciliationInputRow[]): Promise<void>;
}

export interface DrivenRt {
  id: string;
  vendor: FiscalVendor | null;
  /** The till that it belongs to; null for one that all share. */
  terminalId: string | null;
  priority: number;
}

/** The till as the closure works with it. Printers are named by their ids. */
export interface RtClosureDeps {
  db: LocalDb;
  locationId: string;
  /** The order of things: it never goes back, and jumps ahead when somebody sets the device's clock. */
  now(): Date;
  /** What time it is, and how long ago something was. */
  houseNow(): Date;
  sleep(ms: number): Promise<void>;
  isStopped(): boolean;
  /** Those that this till drives and that are switched on, the preferred one first. */
  printers(): readonly DrivenRt[];
  /** All of the location that are switched on. */
  sitePrinters(): readonly Pick<DrivenRt, 'id' | 'vendor'>[];
  isFiscalHub(): boolean;
  claimLost(): boolean;
  /** Whether this till has learned since then, by the house's clock, that another was the hub; null: ever. */
  hubMovedSince(instant: string | null): boolean;
  /** Whether another device was this till until it was taken back. */
  takenOver(): boolean;
  takeOverSettled(): void;

  queue(): { running: number; pending: number };
  isRunning(rt: string): boolean;
  openNeedsCheck(): number;
  heldCount(): number;
  /** Lets go the documents that were recorded before; null: all. */
  release(before: string | null): void;
  /** A printer may print that couldn't, or the other way round. */
  gateChanged(): void;

  readCounters(rt: string): Promise<RtCounters>;
  zReport(rt: string, wanted: WantedZ): Promise<void>;
  /** For a Z that the printer made although it never said so. */
  recordClose(rt: string, counted: CountedZ): void;
  /** The cloud hears of the last Z, whoever made it, if the printer has written it down. */
  readZReport(rt: string): void;
  disableAutoZ(rt: string): Promise<void>;
  check(input: ReconciliationInput): Promise<ReconciliationResult>;

  readSetting(): Promise<ClosureSetting>;
  report(rows: readonly RtReconciliationInputRow[]): Promise<void>;

  /** Documents in the queue that may go to one of these. */
  waiting(shared: ReadonlySet<string>): number;
  avgPrintMs(): number;
  usable(rt: string): boolean;
  /** Printers that would have to be opened for the first documents to print. */
  stranded(): ReadonlySet<string>;
}
