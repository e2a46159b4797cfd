import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { capabilitiesOf } from '../../../printers/fiscal/capabilities';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { StackCore } from '../../stack/stack-core';
import type { DigitalReceiptSetting } from '../operations/digital-receipt-setting';
import { drivenFiscalPrinters, fiscalPrinterConfig, usableFiscalPrinters } from '../printers/own-printers';
import { notOffered, type WithAdapter } from '../printers/printer-connection';
import type { FiscalQueue } from '../queue/fiscal-queue';
import type { QuickChecks } from './quick-checks';
import {
  hasCounterDecayed,
  nextThreshold,
  restartDecision,
  restartSettingsOf,
  shouldRestart,
  type RestartCounter,
} from './restart-rules';

interface Printers {
  withAdapter: WithAdapter;
  setting: Pick<DigitalReceiptSetting, 'forgetCheck'>;
  quickChecks: Pick<QuickChecks, 'noteRestart'>;
  queue(): Pick<FiscalQueue, 'isRunning' | 'pendingWhere'>;
  isReady(printerId: string): boolean;
}

/** Restarts fiscal printers: when somebody asks for it, and by itself after many documents. */
export function createPrinterRestarts(core: StackCore, printers: Printers) {
  const { closure } = core;
  const { withAdapter, setting, quickChecks, queue, isReady } = printers;
  const counters = new Map<string, RestartCounter>();
  const restartingSince = new Map<string, number>();
  const deferred = new Set<string>();
  const now = () => core.now().getTime();

  async function restart(printerId: string): Promise<void> {
    restartingSince.set(printerId, now());
    try {
      await withAdapter(
        printerId,
        async (adapter, config) => {
          if (!adapter.restart) return notOffered(config, 'questo modello non espone il riavvio');
          counters.delete(printerId);
          setting.forgetCheck(printerId);
          await adapter.restart();
          await quickChecks.noteRestart(adapter, printerId);
        },
        { checksSettings: false },
      );
    } finally {
      restartingSince.delete(printerId);
      retryDeferred();
    }
  }

  function noteDocument({ id, vendor }: FiscalPrinterConfig): void {
    if (capabilitiesOf(vendor).restart) {
      const { decayMinutes } = restartSettingsOf(drivenFiscalPrinters(core).find((printer) => printer.id === id));
      const before = counters.get(id);
      const completed = before && !hasCounterDecayed(before, now(), decayMinutes) ? before.completed + 1 : 1;
      counters.set(id, { completed, lastPrintAt: now() });
      attempt(id, true);
    }
    retryDeferred();
  }

  const retryDeferred = () => [...deferred].forEach((printerId) => attempt(printerId));

  function attempt(printerId: string, isBetweenDocuments = false): void {
    const counter = counters.get(printerId);
    if (!counter || core.isStopped() || !canRestart(printerId)) return void deferred.delete(printerId);
    if (!isBetweenDocuments && queue().isRunning(printerId)) return void deferred.add(printerId);

    const decision = decide(printerId, counter);
    const wasDeferred = deferred.delete(printerId);
    const { completed } = counter;
    if (decision === 'later') {
      deferred.add(printerId);
      if (wasDeferred) return;
      const text = 'stampa fiscale: riavvio della RT rimandato a un momento tranquillo';
      log.info(text, printerId, completed, { motivo: decision });
    }
    if (decision === 'now') {
      log.info('stampa fiscale: soglia di riavvio raggiunta, riavvio la RT', printerId, completed);
      restart(printerId).catch((error) =>
        log.error('stampa fiscale: riavvio automatico non riuscito', printerId, messageOf(error)),
      );
    }
  }

  function canRestart(printerId: string): boolean {
    const printer = fiscalPrinterConfig(core, printerId);
    return printer.ok && capabilitiesOf(printer.config.vendor).restart && !restartingSince.has(printerId);
  }

  function decide(printerId: string, counter: RestartCounter) {
    const driven = drivenFiscalPrinters(core);
    const row = driven.find(({ id }) => id === printerId);
    const { threshold, windowSize, decayMinutes } = restartSettingsOf(row);
    const usable = usableFiscalPrinters(driven);
    const usableIds = usable.ok ? usable.configs.map(({ id }) => id) : [printerId];
    const position = Math.max(0, usableIds.indexOf(printerId));
    const state = { ...counter, threshold: nextThreshold(threshold, windowSize, position, usableIds.length) };

    // Those that share its work: a till's own printer, or all that belong to none.
    const group = driven.filter(({ enabled, terminalId }) => enabled && terminalId === (row?.terminalId ?? null));
    const groupIds = group.map(({ id }) => id);
    const others = groupIds.filter((id) => id !== printerId && usableIds.includes(id));
    const sinceOfOthers = [...restartingSince].flatMap(([id, since]) => (id === printerId ? [] : since));
    return restartDecision({
      state,
      now: now(),
      decayMinutes,
      groupWaiting: shouldRestart(state, now(), decayMinutes)
        ? queue().pendingWhere(({ printerIds }) => printerIds.some((id) => groupIds.includes(id)))
        : 0,
      otherOpenReady: others.some(
        (id) => !restartingSince.has(id) && isReady(id) && closure.mayPrintOn(id) && closure.isOpenToday(id),
      ),
      otherRestartingSince: sinceOfOthers.length > 0 ? Math.max(...sinceOfOthers) : null,
    });
  }

  return {
    restart,
    /** A document has come out of the printer, and the next one hasn't been sent. */
    noteDocument,
    /** Restarts what waited for a quiet moment, if this is one. */
    retryDeferred,
    isRestarting: (printerId: string) => restartingSince.has(printerId),
  };
}
