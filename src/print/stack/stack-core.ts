import { createFiscalAdapter } from '../../printers/fiscal/create-adapter';
import { createSerialLink } from '../../printers/transports/create-serial-link';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import type { FiscalResult } from '../../printers/fiscal/documents/fiscal-result';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';
import { CLOSED_BY_HAND, type ClosureGate } from './closure-gate';
import type { HubEntry } from './hub-entry';
import { createJobHolders, type JobHolders } from './job-holders';
import type { PrintStackDeps } from './print-stack-deps';

export interface EnqueueOptions {
  /** Whether to wait until a fiscal document is settled; true when absent. */
  waitForOutcome?: boolean;
}

type Optional = 'server' | 'probeTcp';

/** What the pieces of one running stack share: its till, its doors to the world, and who has which job. */
export interface StackCore
  extends Required<Omit<PrintStackDeps, Optional | 'serialLink' | 'closureServer'>>, Pick<PrintStackDeps, Optional> {
  readonly db: LocalDb;
  readonly locationId: string;
  readonly terminalId: string;
  readonly closure: ClosureGate;
  readonly digitalCopies: DigitalCopies;
  readonly holders: JobHolders;
  /** For good: whatever awaited something has to look again. */
  isStopped(): boolean;
  /**
   * Takes a job of the ledger to its printer. May be called in the transaction that records the job: nothing moves before
   * that is over, and nothing at all when it came to nothing.
   */
  enqueue(entry: HubEntry, options?: EnqueueOptions): Promise<void>;
}

/** The digital forms of fiscal documents. */
interface DigitalCopies {
  /** Whether the printer made one of the document that it has just issued. */
  isWanted(job: PrintLedgerEntry, result: Pick<FiscalResult, 'ereceipt'>): boolean;
  /** Asks the printer for it, for as long as that takes. */
  start(job: PrintLedgerEntry): void;
  /** Goes on with those that nobody asks for any more. */
  resume(): void;
}

type StackParts = Pick<StackCore, 'db' | 'locationId' | 'terminalId' | 'sleep' | 'isStopped' | 'enqueue'> &
  Partial<Pick<StackCore, 'closure' | 'digitalCopies'>>;

export function createStackCore(parts: StackParts, deps: PrintStackDeps): StackCore {
  const till = { db: parts.db, createSerialLink: deps.serialLink ?? (() => createSerialLink(null)) };
  return {
    createAdapter: (vendor, connection) => createFiscalAdapter(vendor, connection, till),
    kick() {},
    reportHealth: async () => {},
    now: houseNow,
    closure: CLOSED_BY_HAND,
    digitalCopies: { isWanted: () => false, start() {}, resume() {} },
    ...parts,
    ...deps,
    holders: createJobHolders(),
  };
}
