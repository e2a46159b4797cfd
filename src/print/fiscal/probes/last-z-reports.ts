/*
 * Reads the last Z report from the fiscal printers that this till drives, but only while the till
 * is the location's fiscal hub. The returned function may be called again and again: a set that
 * lives as long as it does remembers which printers had their turn, so later calls take up only
 * those that weren't due before. What is read goes to zReports, which also learns whether the
 * printer saves its reports.
 */
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { capabilitiesOf } from '../../../printers/fiscal/capabilities';
import { iAmFiscalHub } from '../../../store/catalogue/readers/tills';
import type { StackCore } from '../../stack/stack-core';
import { asksWhetherSaved, type ZReports } from '../operations/z-reports';
import type { DeviceTurns } from '../printers/device-turns';
import { drivenFiscalPrinters, usableFiscalPrinters } from '../printers/own-printers';
import type { WithAdapter } from '../printers/printer-connection';
import type { PrinterReadings } from '../printers/printer-readings';

interface Printers {
  turns: DeviceTurns;
  readings: PrinterReadings;
  withAdapter: WithAdapter;
  zReports: ZReports;
  /** Documents wait, or are being printed. */
  isAtWork(): boolean;
}

/**
 * Brings the cloud the Z reports that the location's printers made while no till was looking. Each printer is tried once:
 * one that is at work has its next report read when it makes it.
 */
export function createLastZReports(core: StackCore, printers: Printers): () => Promise<void> {
  const { db, locationId, terminalId, isStopped } = core;
  const { turns, readings, withAdapter, zReports, isAtWork } = printers;
  const tried = new Set<string>();

  async function read(printerId: string): Promise<void> {
    const report = await withAdapter(
      printerId,
      async (adapter) => {
        const isSaved = await asksWhetherSaved(adapter);
        // Noted for either answer. A printer that saves no reports isn't asked for one, and an
        // adapter without readZReport gives null, so nothing is recorded.
        zReports.noteSaving(printerId, isSaved);
        return isSaved ? ((await adapter.readZReport?.()) ?? null) : null;
      },
      { asksOnly: true, checksSettings: false },
    );
    if (report) zReports.recordReport(printerId, report);
  }

  return async () => {
    if (isStopped() || !iAmFiscalHub(db, locationId, terminalId)) return;
    const usable = usableFiscalPrinters(drivenFiscalPrinters(core));
    // When the usable printers can't be told, the list is empty and none is marked as tried, so a
    // later call starts afresh.
    const due = (usable.ok ? usable.configs : []).filter(
      ({ id, vendor }) => capabilitiesOf(vendor).zReport && !tried.has(id),
    );
    for (const { id } of due) {
      if (isStopped()) return;
      // Marked before the checks and the read: a printer that is busy, unreachable or fails to
      // answer isn't tried again by later calls.
      tried.add(id);
      if (turns.isTaken(id) || isAtWork() || !readings.isReachable(id)) {
        log.info("chiusura Z all'avvio: RT occupata o muta, lettura saltata", id);
        continue;
      }
      try {
        await read(id);
      } catch (error) {
        log.info("chiusura Z all'avvio: zrep.json non letto", id, messageOf(error));
      }
    }
  };
}
