import type { GraphqlExecutor } from '../../../src/api/graphql-executor';
import type { HubDeps } from '../../../src/links/hub/hub-deps';
import { PRINT_LEDGER_MARKS } from '../../../src/print/ledger/upload-answers';
import type { HubEntry } from '../../../src/print/stack/hub-entry';
import { DiskError } from '../../../src/store/db/disk-error';
import type { LocalDb } from '../../../src/store/local-db';
import { takePayment } from '../../../src/store/payments/payment-fixtures';
import { createSyncEngine, type SyncEngine } from '../../../src/sync/engine/sync-engine';
import type { Cloud } from '../../cloud/cloud';
import type { PrintJobRecord } from '../../cloud/orders/records';
import { mortalDb } from '../clockwork/mortal-db';
import { HOUSE_CLOCK, MINUTE, type Actor, type Timeline } from '../clockwork/timeline';
import type { Conversations } from './conversations';
import type { Machine } from './machines';
import { startPrinting, type Printing } from './start-printing';
import { createTillLine } from './till-line';

/** The app on a till whose fiscal documents are all that matters. */
export interface FiscalApp extends Actor, Pick<Printing, 'stack' | 'hub' | 'readEverything'> {
  db: LocalDb;
  engine: SyncEngine;
  executor: GraphqlExecutor;
}

interface World {
  timeline: Timeline;
  cloud: Cloud;
  machine: Machine;
  file: LocalDb;
  conversations: Conversations;
  terminalId: string;
  publish: HubDeps['publish'];
}

export type FiscalTill = ReturnType<typeof createFiscalTill>;

export function createFiscalTill({ timeline, cloud, machine, file, conversations, terminalId, publish }: World) {
  const line = createTillLine(cloud);
  const { executor } = line;
  let app: FiscalApp | null = null;
  let close = () => {};
  let statementsLeft = Infinity;
  let deaths = 0;

  function start(): void {
    const actor: Actor = { name: terminalId, clockOffMs: 0 };
    timeline.after(0, actor, () => {
      try {
        run(actor);
      } catch (error) {
        if (!(error instanceof DiskError)) throw error;
        // Whoever opens the app sees that it doesn't come up, and opens it again.
        die(actor);
      }
    });
  }

  function run(actor: Actor): void {
    const db = mortalDb(file, () => {
      if (!actor.isGone && --statementsLeft >= 0) return true;
      if (!actor.isGone) die(actor);
      return false;
    });
    const { execute } = executor;
    const engine = createSyncEngine({ execute, activeUserId: () => 'marta', printLedger: PRINT_LEDGER_MARKS }, db);
    const { serialLink } = machine;
    const till = { db, engine, terminalId, executor, conversations, actor, serialLink, publish };
    const printing = startPrinting(till);
    close = () => {
      engine.stop();
      printing.stop();
      app = null;
    };
    engine.start();
    app = Object.assign(actor, { db, engine, executor, ...printing });
    at(keepUp);
  }

  /** Reads what the cloud has, again and again until the line and the disk let it. */
  async function keepUp({ readEverything }: FiscalApp): Promise<void> {
    const { ok } = await readEverything();
    if (!ok) timeline.after(MINUTE, HOUSE_CLOCK, () => at(keepUp));
  }

  /** In the middle of whatever it was at. */
  function die(actor: Actor): void {
    deaths++;
    actor.isGone = true;
    conversations.breakOff();
    app = null;
    statementsLeft = Infinity;
    timeline.after(90_000, HOUSE_CLOCK, start);
  }

  /** Lets something happen on the till, in its own time. Whom the disk fails comes back to it another time. */
  function at(deed: (app: FiscalApp) => unknown): void {
    const running = app;
    const tryTo = () => {
      try {
        void deed(running!);
      } catch (error) {
        if (!(error instanceof DiskError)) throw error;
      }
    };
    if (running) timeline.after(0, running, tryTo);
  }

  return {
    terminalId,
    start,
    at,
    /** Null while it is off. */
    app: () => app,
    isCut: line.isCut,
    cutLine: () => line.setCut(true),
    /** What was printed meanwhile is told after what was paid, and the line is slow. */
    mendLine(delayMs: number): void {
      line.tellPayments();
      timeline.after(delayMs, HOUSE_CLOCK, () => {
        line.setCut(false);
        at(keepUp);
      });
    },

    /** A guest has paid here. The till prints the receipt at once, if it drives a printer. */
    notePaid(job: PrintJobRecord): void {
      line.notePaid(job);
      at(({ db, stack }) => {
        takePayment(db, job.id, { locationId: job.locationId });
        stack.emitReceipt(receiptIn(job));
      });
    },

    switchOff: () => at(() => close()),
    dieSoon: (statements: number) => void (statementsLeft = statements),
    live: () => void (statementsLeft = Infinity),
    deaths: () => deaths,
  };
}

function receiptIn({ id, message }: PrintJobRecord): HubEntry {
  const { timestamp, document } = message as { timestamp: string; document: { amountCents: number } };
  const { amountCents } = document;
  return {
    id,
    kind: 'receipt',
    subjectId: id,
    amountCents,
    payload: JSON.stringify(message),
    jobAt: timestamp,
    error: null,
  };
}
