import type { GraphqlExecutor } from '../../../src/api/graphql-executor';
import { coalesceNotices } from '../../../src/links/hub/boot/coalesce-notices';
import { handleHubCommand } from '../../../src/links/hub/commands/handle-hub-command';
import { createHubDeps, type HubDeps } from '../../../src/links/hub/hub-deps';
import { createClosureServer } from '../../../src/print/closure/closure-server';
import { startClosure } from '../../../src/print/closure/connect-closure';
import { startPrinterProbes } from '../../../src/print/fiscal/probes/start-printer-probes';
import { createReceiptServer } from '../../../src/print/receipts/receipt-server';
import { RECEIPT_RECONCILE_INTERVAL_MS } from '../../../src/print/receipts/reconcile-receipts';
import { createPrintStack, type PrintStack } from '../../../src/print/stack/print-stack';
import type { PrintStackDeps } from '../../../src/print/stack/print-stack-deps';
import { createFiscalAdapter } from '../../../src/printers/fiscal/create-adapter';
import type { SerialLink } from '../../../src/printers/transports/serial-link';
import type { LocalDb } from '../../../src/store/local-db';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { syncEverything, type ManualSyncResult, type ManualSyncServices } from '../../../src/sync/pull/manual-sync';
import { TillDied } from '../clockwork/mortal-db';
import { HOUSE } from '../people/menu';
import type { Actor } from '../clockwork/timeline';
import type { Conversations } from './conversations';

interface PrintingTill {
  db: LocalDb;
  engine: SyncEngine;
  terminalId: string;
  executor: GraphqlExecutor;
  conversations: Conversations;
  /** Who prints: nothing once they are gone. */
  actor: Actor;
  serialLink?: () => SerialLink;
  send?: PrintStackDeps['send'];
  /** The till tells the cloud that it has a job. */
  publish?: HubDeps['publish'];
}

export interface Printing extends Pick<ManualSyncServices, 'resumePrintJobs'> {
  stack: PrintStack;
  /** Takes the jobs that the cloud sends. */
  hub: HubDeps;
  readEverything(): Promise<ManualSyncResult>;
  stop(): void;
}

/** What the app prints with, on simulated printers. */
export function startPrinting(till: PrintingTill): Printing {
  const {
    db,
    engine,
    terminalId,
    executor,
    conversations,
    actor,
    serialLink = noLink,
    publish = async () => {},
  } = till;
  const { kick } = engine;
  const stack = createPrintStack(db, HOUSE, terminalId, {
    send: till.send ?? (async () => ({ ok: true })),
    createAdapter(vendor, connection) {
      if (actor.isGone) throw new TillDied();
      return conversations.watched(createFiscalAdapter(vendor, connection, { db, createSerialLink: serialLink }));
    },
    server: createReceiptServer(executor),
    closureServer: createClosureServer(executor),
    kick,
  });
  const resumePrintJobs = () => handleHubCommand({ type: 'fetch_receipts' }, hub);
  const readEverything = () => syncEverything(db, engine, HOUSE, { executor, resumePrintJobs });
  const onCatalogChanged = coalesceNotices(readEverything);
  const hub = createHubDeps({ db, locationId: HOUSE, terminalId, publish, kick, onCatalogChanged }, stack);
  const reconcile = () => void stack.receipts.reconcile();
  reconcile();
  const timer = setInterval(reconcile, RECEIPT_RECONCILE_INTERVAL_MS);
  const stops = [startPrinterProbes(stack), startClosure(stack.closure!), stack.stop];
  return {
    stack,
    hub,
    readEverything,
    resumePrintJobs,
    stop() {
      clearInterval(timer);
      for (const stop of stops) stop();
    },
  };
}

function noLink(): never {
  throw new Error('This till has no printer built in');
}
