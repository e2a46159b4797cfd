import { createFiscalAdapter } from '../../printers/fiscal/create-adapter';
import { createSerialLink } from '../../printers/transports/create-serial-link';
import type { LocalDb } from '../../store/local-db';
import type { HubEntry } from './hub-entry';
import type { PrintStackDeps } from './print-stack-deps';

export interface EnqueueOptions {
  /** Whether to wait until a fiscal document is settled; true when absent. */
  waitForOutcome?: boolean;
}

/** What the pieces of one running stack share: its till, its doors to the world, and which jobs are under way. */
export interface StackCore extends Required<Omit<PrintStackDeps, 'server' | 'serialLink'>> {
  readonly db: LocalDb;
  readonly locationId: string;
  readonly terminalId: string;
  readonly server: PrintStackDeps['server'];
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

type StackParts = Pick<StackCore, 'db' | 'locationId' | 'terminalId' | 'sleep' | 'isStopped' | 'enqueue'>;

export function createStackCore(parts: StackParts, deps: PrintStackDeps): StackCore {
  const { serialLink = () => createSerialLink(null) } = deps;
  return {
    createAdapter: (vendor, connection) => createFiscalAdapter(vendor, connection, serialLink),
    kick() {},
    now: () => new Date(),
    server: undefined,
    ...parts,
    ...deps,
    jobsInLane: new Set(),
    oldJobChecks: new Set(),
    awaitingServer: new Set(),
  };
}
