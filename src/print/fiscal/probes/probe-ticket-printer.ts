/*
 * Tells how ticket printers are from two sources: what came of their last sheets, held by the
 * lanes, and a network probe of those with an IP connection. A probe's reading is stored in a map
 * that readings() merges with the lanes, so it counts until a later sheet outdates it.
 */
import type { CatalogPrinter } from '../../../store/catalogue/records';
import type { PrinterLane } from '../../device-queue/sheet-jobs';
import type { StackCore } from '../../stack/stack-core';
import { PRINTING_TEXT } from '../../texts/off-reasons';
import type { DeviceTurns } from '../printers/device-turns';
import type { PrinterReading } from '../printers/printer-readings';
import { skipped, type ProbeResult } from './probe-result';

export interface TicketPrinters {
  probe(printer: CatalogPrinter): Promise<ProbeResult>;
  readings(): PrinterReading[];
}

/** How the ticket printers are: by what became of their sheets, or by whether anything listens at their address. */
export function createTicketProbes(core: StackCore, turns: DeviceTurns, lanes: () => PrinterLane[]): TicketPrinters {
  const probed = new Map<string, PrinterReading>();

  async function probe({ id, connectionType, address, port }: CatalogPrinter): Promise<ProbeResult> {
    const { probeTcp } = core;
    if (!probeTcp) return skipped('questa cassa non ha una sonda di rete');
    if (connectionType !== 'ip') {
      return skipped(`una stampante ${connectionType} non si può interrogare senza stamparci sopra`);
    }
    const hasSheets = lanes().some(({ printerId, pending }) => printerId === id && pending > 0);
    // Either sign of work is enough: sheets pending in a lane, or a device that is taken. An
    // earlier probe's reading is kept.
    if (hasSheets || turns.isTaken(id)) return skipped(PRINTING_TEXT);
    const answer = await turns.withDevice(id, () => probeTcp(address ?? '', port));
    const reading = readingOf(id, answer.ok ? null : answer.reason, core.now().toISOString());
    probed.set(id, reading);
    return { status: 'read', reading };
  }

  /** The later of the two. */
  function readingOfLane({ printerId, lastOutcome, lastReason, lastEventAt }: PrinterLane): PrinterReading {
    const bySheet =
      lastOutcome === 'unknown'
        ? { printerId, reachable: false, health: null, detail: null, at: null }
        : readingOf(printerId, lastOutcome === 'ok' ? null : lastReason, lastEventAt);
    const byProbe = probed.get(printerId);
    // String order serves as time order as long as both are ISO timestamps in UTC: a probe at
    // 10:05 beats a sheet at 10:00, and on a tie the sheet wins. A lane without a time, as with an
    // unknown outcome, yields to any probe.
    return byProbe && (bySheet.at === null || byProbe.at! > bySheet.at) ? byProbe : bySheet;
  }

  return {
    probe,
    readings() {
      const bySheets = lanes().map(readingOfLane);
      const known = new Set(bySheets.map(({ printerId }) => printerId));
      // Adds the probed printers that have no lane; those with one were merged above and would
      // otherwise be listed twice.
      return [...bySheets, ...[...probed.values()].filter(({ printerId }) => !known.has(printerId))];
    },
  };
}

/** `trouble` is null for a printer that is well. */
const readingOf = (printerId: string, trouble: string | null, at: string | null): PrinterReading => ({
  printerId,
  reachable: trouble === null,
  health: trouble === null ? 'ok' : trouble === 'out_of_paper' ? 'no_paper' : 'out_of_service',
  detail: null,
  at,
});
