/*
 * Sets up the talk with the till's fiscal printers and passes on what is heard of them. Readings
 * go through `hear`, which tells the grace period, the health reporter and the recheck after
 * trouble, and wakes the queue when the printer answered. `withAdapter` works with the same turns
 * and readings that are returned here, and carries the check that settles a begun Z before it
 * looks at the settings. What this needs from the queue and the restarts comes in as callbacks.
 */
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import { MAKES } from '../../printers/fiscal/makes';
import type { StackCore } from '../stack/stack-core';
import { createDigitalReceiptSetting } from './operations/digital-receipt-setting';
import { closuresOf } from './operations/make-z-report';
import { createRecheckAfterTrouble } from './operations/recheck-after-trouble';
import type { ZReports } from './operations/z-reports';
import { createDeviceTurns } from './printers/device-turns';
import { createRtHealthReporter, healthNewsOf } from './printers/health-reporter';
import { createMuteGrace } from './printers/mute-grace';
import { fiscalPrinterConfig } from './printers/own-printers';
import { createPrinterConnection } from './printers/printer-connection';
import { createPrinterReadings, isServiceable, type HeardOfRt } from './printers/printer-readings';
import { createMuteReprobes } from './probes/mute-reprobes';

interface Stack {
  /** Something has changed about the printers. */
  retry(): void;
  /** The printer was heard of. */
  wake(printerId: string): void;
  isRestarting(printerId: string): boolean;
  zReports: ZReports;
  /** The printer had made a Z of which only its own count tells. */
  onZFound(printerId: string): void;
}

/** The way to talk to a fiscal printer, and everybody who wants to hear how it was. */
export function connectPrinters(core: StackCore, { retry, wake, isRestarting, zReports, onZFound }: Stack) {
  const { now, isStopped, closure } = core;
  const turns = createDeviceTurns(retry);
  const reporter = createRtHealthReporter(core.reportHealth, (printerId, error) =>
    log.warn('stampa fiscale: salute della RT non mandata al server', printerId, messageOf(error)),
  );
  const setting = createDigitalReceiptSetting(now, reporter);
  const reprobes = createMuteReprobes(now);
  const grace = createMuteGrace({
    now,
    isRestarting,
    isAwaited: () => !isStopped() && closure.isActive(),
    onOver: retry,
  });
  const recheckAfterTrouble = createRecheckAfterTrouble({
    forgetCheck: setting.forgetCheck,
    rechecksAfterSilence(printerId) {
      const printer = fiscalPrinterConfig(core, printerId);
      // A printer whose config can't be had counts as one to recheck; for the others the make
      // decides.
      return !printer.ok || MAKES[printer.config.vendor].rechecksAfterSilence;
    },
  });

  // Silence goes to the first three listeners as well as answers do; what stands below the return
  // is only for a printer that answered.
  function hear(heard: HeardOfRt): void {
    const { printerId, reachable } = heard.reading;
    grace.hear(heard);
    reporter.note(printerId, healthNewsOf(heard));
    recheckAfterTrouble(heard);
    if (!reachable) return;
    if (reprobes.noteAnswer(printerId)) {
      log.info('risonda: la RT risponde di nuovo, si torna ogni 10 s', printerId);
    }
    // Outside the condition above, so the queue is woken by each answer, whether or not
    // `noteAnswer` had something to tell.
    wake(printerId);
  }

  /** A Z whose answer was lost, or during which the till went dark. */
  async function settleBegunZ(adapter: FiscalAdapter, printerId: string): Promise<void> {
    // Spares the printer the question about its closures unless a Z was begun on it.
    if (!zReports.isBegun(printerId)) return;
    const { closures } = await closuresOf(adapter);
    // Without a count `settleBegun` isn't called: the Z stays begun, and a later check can ask
    // again.
    if (closures === null || !zReports.settleBegun(printerId, closures)) return;
    log.warn('chiusura fiscale: Z fatta senza che nessuno lo sapesse, ora registrata', printerId, closures);
    onZFound(printerId);
  }

  const readings = createPrinterReadings(now, hear);
  const withAdapter = createPrinterConnection(core, {
    turns,
    readings,
    async checkSettings(adapter, config) {
      await settleBegunZ(adapter, config.id);
      await setting.checkIfDue(adapter, config);
    },
    onConfig: ({ id, ereceiptEnabled }) => reporter.catalog(id, ereceiptEnabled),
  });

  return {
    turns,
    readings,
    setting,
    reprobes,
    withAdapter,
    /** Whether the day could go on with this printer. */
    isUsableForOpening: (printerId: string) =>
      isServiceable(readings.readingOf(printerId)) || isRestarting(printerId) || grace.isOn(printerId),
    stop: grace.stop,
  };
}
