import { onPayment } from '../../../src/links/hub/service/take-print-jobs';
import { PRINT_LEDGER_MARKS } from '../../../src/print/ledger/upload-answers';
import { DiskError } from '../../../src/store/db/disk-error';
import type { LocalDb } from '../../../src/store/local-db';
import { createSyncEngine, type SyncEngine } from '../../../src/sync/engine/sync-engine';
import type { Cloud } from '../../cloud/cloud';
import { executorAs } from '../../cloud/executor-as';
import { mortalDb, unlessItDies } from '../clockwork/mortal-db';
import { HOUSE_CLOCK, type Actor, type Timeline } from '../clockwork/timeline';
import type { Conversations } from './conversations';
import type { Machine } from './machines';
import { startPrinting, type Printing } from './start-printing';

export const TERMINAL = 'porto-cassa-1';

/** The app on the till that drives the fiscal printer. */
export interface FiscalApp extends Actor, Pick<Printing, 'stack' | 'hub'> {
  db: LocalDb;
  engine: SyncEngine;
}

interface World {
  timeline: Timeline;
  cloud: Cloud;
  machine: Machine;
  file: LocalDb;
  conversations: Conversations;
}

export type FiscalTill = ReturnType<typeof createFiscalTill>;

export function createFiscalTill({ timeline, cloud, machine, file, conversations }: World) {
  const executor = executorAs(cloud, 'marta');
  let app: FiscalApp | null = null;
  let close = () => {};
  let statementsLeft = Infinity;
  let deaths = 0;

  function start(): void {
    const actor: Actor = { name: 'till', clockOffMs: 0 };
    timeline.after(0, actor, () => {
      try {
        unlessItDies(() => run(actor));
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
    const printing = startPrinting({ db, engine, terminalId: TERMINAL, executor, conversations, actor, serialLink });
    close = () => {
      engine.stop();
      printing.stop();
      app = null;
    };
    engine.start();
    app = Object.assign(actor, { db, engine, stack: printing.stack, hub: printing.hub });
    takeJobs();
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

  /** What the cloud has for this till to print, as often as it says so. */
  function takeJobs(): void {
    for (const { terminalId, topic, message } of cloud.state.printJobs) {
      if (app && terminalId === TERMINAL && topic === 'payments') void onPayment(app.hub, message);
    }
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
    if (running) timeline.after(0, running, () => unlessItDies(tryTo));
  }

  return {
    start,
    at,
    /** Null while it is off. */
    app: () => app,
    takeJobs: () => at(takeJobs),
    switchOff: () => at(() => close()),
    dieSoon: (statements: number) => void (statementsLeft = statements),
    live: () => void (statementsLeft = Infinity),
    deaths: () => deaths,
  };
}
