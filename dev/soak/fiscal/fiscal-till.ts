import { isRecord } from '../../../src/domain/json';
import { createClosureServer } from '../../../src/print/closure/closure-server';
import { startClosure } from '../../../src/print/closure/connect-closure';
import { startPrinterProbes } from '../../../src/print/fiscal/probes/start-printer-probes';
import { PRINT_LEDGER_MARKS } from '../../../src/print/ledger/upload-answers';
import { createReceiptServer } from '../../../src/print/receipts/receipt-server';
import { RECEIPT_RECONCILE_INTERVAL_MS } from '../../../src/print/receipts/reconcile-receipts';
import type { HubEntry } from '../../../src/print/stack/hub-entry';
import { createPrintStack, type PrintStack } from '../../../src/print/stack/print-stack';
import { createFiscalAdapter } from '../../../src/printers/fiscal/create-adapter';
import type { LocalDb } from '../../../src/store/local-db';
import { createSyncEngine, type SyncEngine } from '../../../src/sync/engine/sync-engine';
import type { Cloud } from '../../cloud/cloud';
import { executorAs } from '../../cloud/executor-as';
import { mortalDb, unlessItDies } from '../mortal-db';
import { HOUSE } from '../people/menu';
import { HOUSE_CLOCK, type Actor, type Timeline } from '../timeline';
import type { Conversations } from './conversations';
import type { Machine } from './machines';

export const TERMINAL = 'porto-cassa-1';

/** The app on the till that drives the fiscal printer. */
export interface FiscalApp extends Actor {
  db: LocalDb;
  stack: PrintStack;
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
    timeline.after(0, actor, () => unlessItDies(() => run(actor)));
  }

  function run(actor: Actor): void {
    const db = mortalDb(file, () => {
      if (!actor.isGone && --statementsLeft >= 0) return true;
      if (!actor.isGone) die(actor);
      return false;
    });
    const { execute } = executor;
    const engine = createSyncEngine({ execute, activeUserId: () => 'marta', printLedger: PRINT_LEDGER_MARKS }, db);
    const { serialLink = () => createNoLink() } = machine;
    const stack = createPrintStack(db, HOUSE, TERMINAL, {
      send: async () => ({ ok: true }),
      createAdapter: (vendor, connection) => conversations.watched(createFiscalAdapter(vendor, connection, serialLink)),
      server: createReceiptServer(executor),
      closureServer: createClosureServer(executor),
      kick: engine.kick,
    });
    const stopping = [startPrinterProbes(stack), startClosure(stack.closure!), engine.stop, stack.stop];
    const timers = [setInterval(() => void stack.receipts.reconcile(), RECEIPT_RECONCILE_INTERVAL_MS)];
    close = () => {
      timers.forEach(clearInterval);
      stopping.forEach((stop) => stop());
      app = null;
    };
    engine.start();
    app = Object.assign(actor, { db, stack, engine });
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
    for (const { id, terminalId, topic, message } of cloud.state.printJobs) {
      if (!app || terminalId !== TERMINAL || topic !== 'payments') continue;
      const job = jobOf(id, message);
      const { ledger, queue } = app.stack;
      ledger.upsertQueued(job);
      void queue.enqueue(job, { waitForOutcome: false });
    }
  }

  /** Lets something happen on the till, in its own time. */
  function at(deed: (app: FiscalApp) => unknown): void {
    const running = app;
    if (running) timeline.after(0, running, () => unlessItDies(() => void deed(running)));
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

function createNoLink(): never {
  throw new Error('This till has no printer built in');
}

function jobOf(id: string, message: object): HubEntry {
  const { action, paymentId, timestamp, document } = message as Record<string, unknown>;
  return {
    id,
    kind: action === 'void_receipt' ? 'void' : 'receipt',
    subjectId: String(paymentId),
    amountCents: isRecord(document) ? Number(document.amountCents) : null,
    payload: JSON.stringify(message),
    jobAt: String(timestamp),
    error: null,
  };
}
