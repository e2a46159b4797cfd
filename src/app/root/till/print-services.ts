import { useEffect } from 'react';
import { printStackSessionOf } from '../../../accounts/bar/device-mode';
import { graphqlExecutor } from '../../../api/execute-graphql';
import { ReportFiscalPrinterHealthDocument } from '../../../api/operations/receipts';
import { CardScreen } from '../../../card/diagnostics/card-screen';
import { setCashDrawerOpener } from '../../../checkout/services/cash-drawer';
import { setCheckoutPrinting } from '../../../checkout/services/checkout-printing';
import { hubElection, iotConnectionManager } from '../../../links/iot/iot';
import { NO_DEVICES, type TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { startPrinterProbes } from '../../../print/fiscal/probes/start-printer-probes';
import { watchPreBills } from '../../../print/pre-bills/ledger-pre-bills';
import { noteSkippedPreBill } from '../../../print/pre-bills/pre-bill-alert';
import { createReceiptServer } from '../../../print/receipts/receipt-server';
import { RECEIPT_RECONCILE_INTERVAL_MS } from '../../../print/receipts/reconcile-receipts';
import { setActivePrinterProbe } from '../../../print/stack/active-printer-probe';
import { createPrintStack, type PrintStack } from '../../../print/stack/print-stack';
import { createSerialLink } from '../../../printers/transports/create-serial-link';
import { probeOverTcp } from '../../../printers/transports/probe-over-tcp';
import { sendToPrinter } from '../../../printers/transports/send-to-printer';
import { openSunmiCashDrawer } from '../../../printers/transports/sunmi';
import { printersIDrive } from '../../../store/catalogue/readers/printers';
import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import type { TillSession } from '../../../store/session/till-session';
import { setActiveTicketPrinter } from '../../../sync/gestures/kitchen/ticket-printer';
import type { LocalStack } from '../local-stack';
import { useLocalStack } from '../local-stack-context';

const LEDGER_PURGE_INTERVAL_MS = 60 * 60 * 1000;

interface PrintService {
  db: LocalDb;
  stack: PrintStack;
  /** Those that this till drives. */
  fiscalPrinters(): readonly CatalogFiscalPrinter[];
}

let running: PrintService | null = null;

export const printService = (): PrintService | null => running;

/** Prints for as long as the session stands. A handheld leaves it to its mother till. */
export function usePrintServices(session: TillSession): void {
  const { db, engine } = useLocalStack();
  const { locationId, terminalId } = session;
  const prints = printStackSessionOf(session) !== null;
  useEffect(
    () => (prints ? startPrintServices({ db, engine }, locationId, terminalId) : undefined),
    [db, engine, locationId, terminalId, prints],
  );
}

/** Answers what ends it. */
function startPrintServices({ db, engine }: LocalStack, locationId: string, terminalId: string): () => void {
  const stack = createPrintStack(db, locationId, terminalId, {
    send: sendToPrinter,
    serialLink: createSerialLink,
    server: createReceiptServer(graphqlExecutor),
    kick: () => engine.kick(),
    probeTcp: probeOverTcp,
    async reportHealth(printerId, patch) {
      await graphqlExecutor.execute(ReportFiscalPrinterHealthDocument, { input: { locationId, printerId, ...patch } });
    },
  });
  const stopProbes = startPrinterProbes(stack);
  setActivePrinterProbe((printerId) => stack.probeOne(printerId, { recheckSettings: true }));
  running = { db, stack, fiscalPrinters: () => printersIDrive(db, locationId, terminalId) };
  setActiveTicketPrinter(stack.printTicket);
  const { emitReceipt, printCopy, copyRoute } = stack;
  setCheckoutPrinting({ emitReceipt, printCopy, copyRoute, noteSkippedPreBill });
  setCashDrawerOpener(openSunmiCashDrawer);

  const purge = async () => {
    const deleted = await stack.purgeLedger();
    if (deleted > 0) log.info('registro di stampa: conservazione', `${deleted} righe tolte`);
  };
  const timers = [
    repeat(purge, LEDGER_PURGE_INTERVAL_MS),
    // The service of the hub takes this over once there is one.
    repeat(stack.receipts.reconcile, RECEIPT_RECONCILE_INTERVAL_MS),
  ];
  const stopWatchingPreBills = watchPreBills(db);

  return () => {
    stopProbes();
    setActivePrinterProbe(null);
    timers.forEach(clearInterval);
    stopWatchingPreBills();
    setActiveTicketPrinter(null);
    setCheckoutPrinting(null);
    running = null;
    stack.stop();
  };
}

/** Now, and again and again. */
function repeat(work: () => Promise<unknown>, intervalMs: number): ReturnType<typeof setInterval> {
  void work();
  return setInterval(() => void work(), intervalMs);
}

/** Takes up the jobs that waited for what the till has just downloaded. */
export async function resumePrintJobs(): Promise<{ ok: boolean; error?: string }> {
  if (running === null) return { ok: false, error: 'la stampa non è avviata su questo dispositivo' };
  const { ledger, queue } = running.stack;
  await Promise.all(ledger.queued().map((job) => queue.enqueue(job, { waitForOutcome: false })));
  return { ok: true };
}

export const TILL_DEVICES: TillDevices = {
  ...NO_DEVICES,
  runHubCommandLocally: resumePrintJobs,
  iotConnectionManager,
  getHubPresenceSample: hubElection.presence.get,
  subscribeHubPresence: hubElection.presence.subscribe,
  CardScreen,
};
