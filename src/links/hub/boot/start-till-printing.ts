import { noteCloudNews } from '../../../api/cloud-line';
import { ReportFiscalPrinterHealthDocument } from '../../../api/operations/payments/receipts';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { createClosureServer } from '../../../print/closure/closure-server';
import { startClosure } from '../../../print/closure/connect-closure';
import { startPrinterProbes } from '../../../print/fiscal/probes/start-printer-probes';
import { watchPreBills } from '../../../print/pre-bills/ledger-pre-bills';
import { createReceiptServer } from '../../../print/receipts/receipt-server';
import { createPrintStack, type PrintStack } from '../../../print/stack/print-stack';
import { createSerialLink } from '../../../printers/transports/create-serial-link';
import { probeOverTcp } from '../../../printers/transports/probe-over-tcp';
import { sendToPrinter } from '../../../printers/transports/send-to-printer';
import { takeInNews } from '../../../store/catalogue/cloud-news';
import type { AccountExecutor } from '../../../store/identity/linked-accounts';
import type { LocalDb } from '../../../store/local-db';
import { refreshFromServer, syncEverything, type RefreshedEngine } from '../../../sync/pull/manual-sync';
import type { IotHubService } from '../../iot/iot-hub-service';
import { createHubDeps, type HubDeps } from '../hub-deps';
import type { HubService } from '../service/hub-service';
import { coalesceNotices } from './coalesce-notices';

const LEDGER_PURGE_INTERVAL_MS = 60 * 60 * 1000;

export interface PrintingTill {
  db: LocalDb;
  engine: RefreshedEngine;
  locationId: string;
  terminalId: string;
  executor: AccountExecutor;
  hubService: HubService;
  publish: IotHubService['publish'];
}

export interface TillPrinting {
  stack: PrintStack;
  stop(): void;
}

/** Prints for one till: what is asked for here, and what the cloud sends. */
export function startTillPrinting(till: PrintingTill): TillPrinting {
  const { db, engine, locationId, terminalId, executor, hubService, publish } = till;
  const kick = () => engine.kick();
  const server = createReceiptServer(executor);
  const discard: typeof server.discard = async (document) => {
    await server.discard(document);
    // The order of a sale that never was is to be paid again, and nobody waits for the next round to see that.
    void refreshFromServer(db, engine, locationId, executor);
  };
  const stack = createPrintStack(db, locationId, terminalId, {
    send: sendToPrinter,
    probeTcp: probeOverTcp,
    serialLink: createSerialLink,
    server: { ...server, discard },
    closureServer: createClosureServer(executor),
    kick,
    async reportHealth(printerId, patch) {
      await executor.execute(ReportFiscalPrinterHealthDocument, { input: { locationId, printerId, ...patch } });
    },
  });
  const onCatalogChanged = coalesceNotices(async () => {
    try {
      const resumePrintJobs = () => hubService.runHubCommandLocally({ type: 'fetch_receipts' });
      const { ok, message } = await takeInNews(db, () =>
        syncEverything(db, engine, locationId, { executor, resumePrintJobs }),
      );
      log.info('sincronizza su avviso del server', ok ? 'ok' : (message ?? 'in parte'));
      // The cloud says it once.
      if (!ok) noteCloudNews();
    } catch (error) {
      log.warn('sincronizza su avviso non riuscita', error);
    }
  });
  const hub = createHubDeps({ db, locationId, terminalId, publish, kick, onCatalogChanged }, stack);
  const stops = [
    startPrinterProbes(stack),
    startPurge(stack),
    watchPreBills(db),
    ...(stack.closure ? [startClosure(stack.closure)] : []),
    startHub(hubService, hub),
    stack.stop,
  ];
  return { stack, stop: () => stops.forEach((stop) => stop()) };
}

function startPurge({ purgeLedger }: PrintStack): () => void {
  const purge = async () => {
    const deleted = await purgeLedger();
    if (deleted > 0) log.info('registro di stampa: conservazione', `${deleted} righe tolte`);
  };
  void purge();
  const timer = setInterval(() => void purge(), LEDGER_PURGE_INTERVAL_MS);
  return () => clearInterval(timer);
}

/** What is asked for here prints without the cloud, too. */
function startHub({ startHubService }: HubService, hub: HubDeps): () => void {
  try {
    return startHubService(hub);
  } catch (error) {
    log.error('hub: avvio del servizio non riuscito', messageOf(error));
    return () => {};
  }
}
