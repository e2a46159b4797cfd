/*
 * Wires the closure of the fiscal day to a running stack: the stack's database, queue, held
 * documents and fiscal operations become the functions that `createRtClosure` works with.
 * Questions such as which printers there are or who is the hub are passed as functions, so they
 * are asked afresh at each use. Printers are reached through the fiscal side, the setting and the
 * reports through the server. `startClosure` then drives the finished closure by calling its
 * `tick`.
 */
import { parseFiscalVendor } from '../../printers/fiscal/printer-config';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { iAmFiscalHub } from '../../store/catalogue/readers/tills';
import { formerHubs } from '../../store/settings/former-hubs';
import { tillInstant } from '../../store/till-time';
import {
  readTerminalClaimLost,
  readTerminalTakenOver,
  writeTerminalTakenOver,
} from '../../store/settings/session-choice';
import type { JobQueue } from '../device-queue/job-queue';
import type { FiscalPrinting } from '../fiscal/create-fiscal-side';
import { countedZ } from '../fiscal/operations/counted-z';
import { drivenFiscalPrinters } from '../fiscal/printers/own-printers';
import { notOffered } from '../fiscal/printers/printer-connection';
import { ledgerNeedsCheck } from '../ledger/ledger-reads';
import { isUploadableKind } from '../ledger/ledger-entry';
import { createReconciliationDeps } from '../reconciliation/connect-reconciliation';
import { runReconciliation } from '../reconciliation/run-reconciliation';
import type { StackCore } from '../stack/stack-core';
import type { ClosureServer, DrivenRt } from './closure-deps';
import { createRtClosure, RT_CLOSURE_TICK_MS, type RtClosure } from './create-closure';

interface Stack {
  fiscal: Pick<FiscalPrinting, 'operations' | 'forClosure'>;
  held: JobQueue['held'];
}

const drivenRt = ({ id, vendor, terminalId, priority }: CatalogFiscalPrinter): DrivenRt => ({
  id,
  vendor: parseFiscalVendor(vendor),
  terminalId,
  priority,
});

/** The closure of the fiscal day for the printers of a running stack. */
export function connectClosure(
  core: StackCore,
  server: ClosureServer,
  { fiscal: { operations, forClosure }, held }: Stack,
): RtClosure {
  const { db, locationId, terminalId, sleep, isStopped, now: houseNow } = core;
  // The ledger's own time: what was printed before a Z stays before it when somebody sets the device's clock back.
  const now = () => new Date(tillInstant(db));
  const { queue, withAdapter, recordClose, readZReportSoon } = forClosure;
  const enabled = (printers: readonly CatalogFiscalPrinter[]) =>
    printers.filter((printer) => printer.enabled).map(drivenRt);
  // The method is optional in an adapter: where it is missing the call gives undefined, and
  // `notOffered` answers instead. The reconciliation and the closure share this one way of
  // reading.
  const readCounters = (rt: string) =>
    withAdapter(
      rt,
      async (adapter, config) =>
        adapter.readCounters?.() ?? notOffered(config, 'questa stampante non espone i contatori'),
      { asksOnly: true, checksSettings: false },
    );
  const reconciliation = createReconciliationDeps(core, now, { readCounters, forClosure, server });

  return createRtClosure({
    db,
    locationId,
    now,
    houseNow,
    sleep,
    isStopped,
    printers: () => enabled(drivenFiscalPrinters(core)),
    sitePrinters: () => enabled(readFiscalPrinters(db, locationId)),
    isFiscalHub: () => iAmFiscalHub(db, locationId, terminalId),
    claimLost: () => readTerminalClaimLost(db),
    // A move without `houseAt` is judged by its `at`. With `instant` null one recorded move is
    // enough; otherwise the comparison is strict, so a move at 10:00 counts for an instant of
    // 09:00 but not for one of 10:00.
    hubMovedSince: (instant) =>
      formerHubs(db, locationId).some(({ at, houseAt = at }) => instant === null || houseAt > instant),
    takenOver: () => readTerminalTakenOver(db),
    takeOverSettled: () => writeTerminalTakenOver(db, false),

    queue: queue.status,
    isRunning: queue.isRunning,
    openNeedsCheck: () => ledgerNeedsCheck(db).filter(({ kind }) => isUploadableKind(kind)).length,
    heldCount: held.count,
    release: held.release,
    gateChanged: queue.retry,

    readCounters,
    zReport: operations.zReport,
    // The call inside goes to the `recordClose` of `forClosure`, not back to this method, whose
    // name is no variable in its own body. Recording comes first: if it throws, no Z report is
    // asked for.
    recordClose(rt, counted) {
      recordClose(rt, countedZ(counted, now().toISOString()));
      readZReportSoon(rt);
    },
    readZReport: readZReportSoon,
    // A refusal comes back as a result with a code. It is thrown here, or the caller would take
    // the automatic Z for switched off.
    async disableAutoZ(rt) {
      const result = await operations.configure(rt, { kind: 'auto_z', enabled: false, time: '00:00' });
      if (!result.ok) throw new Error(`auto_z: ${result.code}`);
    },
    check: (input) => runReconciliation(reconciliation, input),

    readSetting: () => server.autoZClosure(locationId),
    report: (rows) => server.report(locationId, rows),

    waiting: (shared) => queue.pendingWhere(({ printerIds }) => printerIds.some((id) => shared.has(id))),
    avgPrintMs: forClosure.averagePrintMs,
    usable: forClosure.isUsableForOpening,
    stranded: queue.stranded,
  });
}

/** Closes the days of a running stack. Answers how to stop. */
export function startClosure({ tick }: Pick<RtClosure, 'tick'>): () => void {
  // The first turn comes at once, not after 5 seconds. Nobody awaits a tick: it logs the failure
  // of its step, and one called while another runs returns at once.
  void tick();
  const timer = setInterval(() => void tick(), RT_CLOSURE_TICK_MS);
  // Ends only the timer; a tick under way runs on.
  return () => clearInterval(timer);
}
