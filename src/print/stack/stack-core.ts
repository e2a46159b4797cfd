import { createFiscalAdapter } from '../../printers/fiscal/create-adapter';
import { createSerialLink } from '../../printers/transports/create-serial-link';
import type { LocalDb } from '../../store/local-db';
import type { FiscalResult } from '../../printers/fiscal/documents/fiscal-result';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';
import { CLOSED_BY_HAND, type ClosureGate } from './closure-gate';
import type { HubEntry } from './hub-entry';
import type { PrintStackDeps } from './print-stack-deps';

export interface EnqueueOptions {
  /** Whether to wait until a fiscal document is settled; true when absent. */
  waitForOutcome?: boolean;
}

type Optional = 'server' | 'probeTcp';

/** What the pieces of one running stack share: its till, its doors to the world, and which jobs are under way. */
export interface StackCore
  extends Required<Omit<PrintStackDeps, Optional | 'serialLink' | 'closureServer'>>, Pick<PrintStackDeps, Optional> {
  readonly db: LocalDb;
  readonly locationId: string;
  readonly terminalId: string;
  readonly closure: ClosureGate;
  readonly digitalCopies: DigitalCopies;
  /** Jobs in the hands of some lane, from the moment they are handed over until it is settled how they ended. */
  readonly jobsInLane: Set<string>;
  /** Documents about which the cloud is being asked because they waited too long. They are in `jobsInLane` as well. */
  readonly oldJobChecks: Set<string>;
  /** Documents that somebody has decided about, until the cloud has said what is to become of them. Nothing prints them. */
  readonly awaitingServer: Set<string>;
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
}

type StackParts = Pick<StackCore, 'db' | 'locationId' | 'terminalId' | 'sleep' | 'isStopped' | 'enqueue'> &
  Partial<Pick<StackCore, 'closure' | 'digitalCopies'>>;

export function createStackCore(parts: StackParts, deps: PrintStackDeps): StackCore {
  const { serialLink = () => createSerialLink(null) } = deps;
  return {
    createAdapter: (vendor, connection) => createFiscalAdapter(vendor, connection, serialLink),
    kick() {},
    reportHealth: async () => {},
    now: () => new Date(),
    closure: CLOSED_BY_HAND,
    digitalCopies: { isWanted: () => false, start() {} },
    ...parts,
    ...deps,
    jobsInLane: new Set(),
    oldJobChecks: new Set(),
    awaitingServer: new Set(),
  };
}
