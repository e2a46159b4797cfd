/*
 * Asks fiscal and ticket printers how they are and answers with a reading or with the reason for
 * skipping. Single requests and rounds end in the same probe function, which sorts the id by kind
 * and turns failures into a skipped result. Rounds share one flag, so a full round and one for
 * printers that aren't ready never overlap, and they note their skips for the log. Silent fiscal
 * printers are asked at growing intervals, kept by the MuteReprobes, while documents wait.
 */
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { resolveFiscalPrinter } from '../../../printers/fiscal/resolve-printer';
import {
  printersInUse,
  readFiscalPrinters,
  readPrinters,
  readTerminalRoutes,
} from '../../../store/catalogue/readers/printers';
import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { readSetting } from '../../../store/settings/settings';
import type { StackCore } from '../../stack/stack-core';
import { PRINTER_OFF_TEXT, PRINTING_TEXT, STOPPED_TEXT } from '../../texts/off-reasons';
import type { DigitalReceiptSetting } from '../operations/digital-receipt-setting';
import type { DeviceTurns } from '../printers/device-turns';
import { fiscalPrintersToAsk } from '../printers/own-printers';
import type { WithAdapter } from '../printers/printer-connection';
import { askHealth } from '../printers/ask-health';
import type { PrinterReadings } from '../printers/printer-readings';
import type { MuteReprobes } from './mute-reprobes';
import { skipped, type ProbeResult } from './probe-result';
import type { TicketPrinters } from './probe-ticket-printer';
import { createSkippedProbes } from './skipped-probes';

/** "connect" leaves the settings alone, "recheck" looks at them even when that isn't due. */
type ProbeMode = 'full' | 'connect' | 'recheck';

export interface PrinterProbes {
  /** For whoever wants to know now. Never fails. */
  probeOne(printerId: string, options?: { recheckSettings?: boolean }): Promise<ProbeResult>;
  probeAll(): Promise<void>;
  /** Asks the fiscal printers that were silent or not ready, for as long as documents wait for them. */
  probeNotReady(): Promise<void>;
}

interface Printers {
  turns: DeviceTurns;
  readings: PrinterReadings;
  setting: Pick<DigitalReceiptSetting, 'forgetCheck'>;
  withAdapter: WithAdapter;
  reprobes: MuteReprobes;
  tickets: TicketPrinters;
  isAnythingWaiting(): boolean;
}

/** Asks printers how they are, but never keeps one from printing: whatever is at work is asked another time. */
export function createPrinterProbes(core: StackCore, printers: Printers): PrinterProbes {
  const { db, locationId, terminalId, isStopped } = core;
  const { turns, readings, setting, withAdapter, reprobes, tickets, isAnythingWaiting } = printers;
  // Ids with a probe under way, from a single request or a round. It is checked and filled without
  // an await in between, so two callers can't both get through.
  const beingProbed = new Set<string>();
  const noteSkip = createSkippedProbes();
  let isOnRound = false;

  async function probe(printerId: string, mode: ProbeMode): Promise<ProbeResult> {
    if (isStopped()) return skipped(STOPPED_TEXT);
    if (beingProbed.has(printerId)) return skipped('una prova su questa stampante è già in corso');
    beingProbed.add(printerId);
    try {
      return await probeByKind(printerId, mode);
    } catch (error) {
      log.warn('sonda: prova non riuscita', printerId, messageOf(error));
      return skipped(messageOf(error));
    } finally {
      // Also after a failure, or the printer would be skipped as being probed from then on.
      beingProbed.delete(printerId);
    }
  }

  async function probeByKind(printerId: string, mode: ProbeMode): Promise<ProbeResult> {
    const isIt = ({ id }: { id: string }) => id === printerId;
    if (readFiscalPrinters(db, locationId).some(isIt)) {
      const used = fiscalPrintersToAsk(core).find(isIt);
      return used ? probeFiscal(used, mode) : skipped('questa cassa non guida questa RT');
    }
    const ticketPrinter = readPrinters(db, locationId).find(isIt);
    return ticketPrinter ? tickets.probe(ticketPrinter) : skipped(`nessuna stampante con id ${printerId}`);
  }

  async function probeFiscal(printer: CatalogFiscalPrinter, mode: ProbeMode): Promise<ProbeResult> {
    const { id, enabled } = printer;
    if (!enabled) return skipped(PRINTER_OFF_TEXT);
    if (turns.isTaken(id)) return skipped(PRINTING_TEXT);
    const resolved = resolveFiscalPrinter(printer);
    if (!resolved.ok) return skipped(resolved.reason);
    // Only past the checks above, so a recheck that is skipped doesn't forget the earlier settings
    // check.
    if (mode === 'recheck') setting.forgetCheck(id);
    try {
      await withAdapter(
        id,
        async (adapter) => {
          const answer = await askHealth(core, adapter, id);
          // One that can't say how it is gets the next document to try.
          if (answer) readings.noteHealth(id, answer);
          else readings.noteWork(id);
        },
        { asksOnly: true, checksSettings: mode !== 'connect' },
      );
    } catch (error) {
      // A silent printer isn't a skipped probe: the result is still a reading, and reprobeMute
      // tells silence by its reachable flag.
      log.info('sonda: la stampante fiscale non ha risposto', id, messageOf(error));
    }
    return { status: 'read', reading: readings.readingOf(id)! };
  }

  async function probeAndNote(printerId: string, mode: ProbeMode): Promise<ProbeResult> {
    const result = await probe(printerId, mode);
    noteSkip(printerId, result.status === 'skipped' ? result.reason : null);
    return result;
  }

  async function reprobeMute(printerId: string): Promise<void> {
    if (!reprobes.isDue(printerId)) return;
    const result = await probeAndNote(printerId, 'connect');
    // A skipped probe says nothing about the printer, so it doesn't count as one more failure.
    if (result.status === 'skipped' || result.reading.reachable) return;
    const pause = reprobes.noteSilence(printerId);
    // The delay changes at the third failure in a row (0 to 30 s) and at the fourth (30 to 60 s).
    // From the fifth on it stays at 60 s and nothing more is logged.
    if (!pause) return;
    const next = `${pause.failures} tentativi di fila, il prossimo fra ${pause.delayMs / 1000} s`;
    log.info('risonda: la RT non risponde', printerId, next);
  }

  /** One round at a time, whoever asks for it. */
  async function round(name: string, busyText: string, ids: () => string[], ask: (id: string) => Promise<unknown>) {
    if (isOnRound) return noteSkip(name, busyText);
    noteSkip(name, null);
    isOnRound = true;
    try {
      // The list is read once, inside the try: a store that can't be read ends the round with a
      // warning instead of failing the caller.
      for (const id of ids()) {
        if (isStopped()) return;
        await ask(id);
      }
    } catch (error) {
      log.warn('sonda: elenco delle stampanti non leggibile', messageOf(error));
    } finally {
      isOnRound = false;
    }
  }

  const fiscalPrinterIds = () => fiscalPrintersToAsk(core).map(({ id }) => id);

  // A round asks only the ticket printers that printersInUse yields for this terminal, while
  // probeOne takes any of the location's by id.
  const ticketPrinterIds = () =>
    printersInUse({
      printers: readPrinters(db, locationId),
      routes: readTerminalRoutes(db, locationId),
      terminalId,
      routingKnown: readSetting(db, SETTING_KEYS.routingSyncedAt) !== null,
    }).map(({ id }) => id);

  return {
    probeOne: (printerId, { recheckSettings = false } = {}) => probe(printerId, recheckSettings ? 'recheck' : 'full'),

    async probeAll() {
      if (isStopped()) return;
      const everyone = () => [...fiscalPrinterIds(), ...ticketPrinterIds()];
      await round('giro', 'un altro giro di sonde è in corso', everyone, (id) => probeAndNote(id, 'full'));
    },

    async probeNotReady() {
      if (isStopped()) return;
      // During a round it goes on to round(), which notes the busy reason instead of the lack of
      // documents.
      if (!isOnRound && !isAnythingWaiting()) return noteSkip('risonda', 'nessun documento in attesa');
      const notReady = () => fiscalPrinterIds().filter((id) => !readings.isReady(id));
      // Reachability is looked up when the printer's turn comes, not when the list was made. One
      // that is reachable but not ready gets a full probe each time; only silent ones have pauses.
      await round('risonda', 'un giro di sonde è in corso', notReady, (id) =>
        readings.isReachable(id) ? probeAndNote(id, 'full') : reprobeMute(id),
      );
    },
  };
}
