import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import { capabilitiesOf } from '../../../printers/fiscal/capabilities';
import type { AdapterCapabilities } from '../../../printers/fiscal/fiscal-make';
import type { FiscalVendor } from '../../../printers/fiscal/printer-config';
import type { ConfigResult, RtConfigChange } from '../../../printers/fiscal/readings/configuration';
import type { EreceiptOutcomes } from '../../../printers/fiscal/readings/digital-receipts';
import type { RtInfo, RtSettings, ZReportSummary } from '../../../printers/fiscal/readings/records';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import type { StackCore } from '../../stack/stack-core';
import { NOT_OFFERED_TEXTS } from '../../texts/off-reasons';
import { fiscalPrinterConfig } from '../printers/own-printers';
import { notOffered, type WithAdapter } from '../printers/printer-connection';
import type { DigitalReceiptSetting } from './digital-receipt-setting';
import { createJoining } from './join-running';
import { makeZReport } from './make-z-report';
import type { WantedZ } from './wanted-z';
import { asksWhetherSaved, type ZReports } from './z-reports';

/** A printer writes down its Z report a little after it has printed it. */
export const Z_REPORT_READ_DELAY_MS = 5000;

/**
 * What somebody can have a fiscal printer do besides printing documents. Each waits until the printer has done what it is
 * at. They fail with a sentence for whoever asked.
 */
export interface RtOperations {
  /** Null for a printer that isn't there, or isn't set up. */
  capabilities(printerId: string): AdapterCapabilities | null;
  vendor(printerId: string): FiscalVendor | null;
  xReport(printerId: string): Promise<void>;
  /** Closes the printer's fiscal day, once for all who ask at the same time. */
  zReport(printerId: string, wanted?: WantedZ): Promise<void>;
  /** Completes once the printer is back at work. */
  restart(printerId: string): Promise<void>;
  readInfo(printerId: string): Promise<RtInfo>;
  configure(printerId: string, change: RtConfigChange): Promise<ConfigResult>;
  readSettings(printerId: string): Promise<RtSettings>;
  /** The last one that the printer has kept, if any. */
  readZReport(printerId: string): Promise<ZReportSummary | null>;
  /** Whether the printer keeps its Z reports; null while nobody knows. */
  zReportSaving(printerId: string): boolean | null;
  readEreceiptOutcomes(printerId: string): Promise<EreceiptOutcomes>;
}

interface Printers {
  withAdapter: WithAdapter;
  setting: DigitalReceiptSetting;
  zReports: ZReports;
  restart(printerId: string): Promise<void>;
  probe(printerId: string): Promise<unknown>;
}

const ASKS_ONLY = { asksOnly: true, checksSettings: false };

export function createRtOperations(
  core: StackCore,
  { withAdapter, setting, zReports, restart, probe }: Printers,
): RtOperations & { readZReportSoon(printerId: string): void } {
  const vendorOf = (printerId: string) => {
    const printer = fiscalPrinterConfig(core, printerId);
    return printer.ok ? printer.config.vendor : null;
  };
  const capabilities = (printerId: string) => {
    const vendor = vendorOf(printerId);
    return vendor && capabilitiesOf(vendor);
  };

  const oneZAtATime = createJoining<void>();

  async function print(
    printerId: string,
    report: 'printXReport' | 'printZReport',
    wanted: WantedZ = {},
  ): Promise<void> {
    const result = await (report === 'printZReport'
      ? makeZReport(core, withAdapter, zReports, printerId, wanted)
      : withAdapter(printerId, (adapter) => adapter.printXReport()));
    if (result.success && report === 'printZReport') {
      // The day is closed: whoever heard that it isn't would close an empty one.
      await onceDiskIsWell(() =>
        core.db.transaction(() => {
          zReports.recordClose(printerId, result);
          wanted.onRecorded?.();
        }),
      );
      readZReportSoon(printerId);
    }
    await probe(printerId);
    if (!result.success) throw new Error(result.error ?? 'la stampante fiscale ha rifiutato il comando');
  }

  function readZReportSoon(printerId: string): void {
    const read = async () => {
      if (!capabilities(printerId)?.zReport) return;
      await core.sleep(Z_REPORT_READ_DELAY_MS);
      if (!core.isStopped()) await readZReport(printerId);
    };
    read().catch((error) => log.warn('chiusura Z: zrep.json non letto dopo la Z', messageOf(error)));
  }

  async function readZReport(printerId: string): Promise<ZReportSummary | null> {
    const report = await withAdapter(
      printerId,
      async (adapter, config) => {
        if (!adapter.readZReport) return notOffered(config, NOT_OFFERED_TEXTS.zReport);
        const last = await adapter.readZReport();
        zReports.noteSaving(printerId, last !== null || (await asksWhetherSaved(adapter)));
        return last;
      },
      ASKS_ONLY,
    );
    if (report) zReports.recordReport(printerId, report);
    return report;
  }

  return {
    capabilities,
    vendor: vendorOf,
    xReport: (printerId) => print(printerId, 'printXReport'),
    zReport: (printerId, wanted) => oneZAtATime(printerId, () => print(printerId, 'printZReport', wanted)),
    restart,
    readZReport,
    readZReportSoon,
    zReportSaving: zReports.isSavedBy,

    readInfo: (printerId) =>
      withAdapter(
        printerId,
        async (adapter, config) => adapter.readInfo?.() ?? notOffered(config, NOT_OFFERED_TEXTS.info),
        { asksOnly: true },
      ),

    readSettings(printerId) {
      const askedAt = steadyNow();
      return withAdapter(
        printerId,
        async (adapter, config) => {
          const begunAt = steadyNow();
          const settings = await (adapter.readSettings?.() ?? notOffered(config, NOT_OFFERED_TEXTS.settings));
          const [waited, took] = [begunAt - askedAt, steadyNow() - begunAt].map(Math.round);
          log.info('stampa fiscale: impostazioni RT lette', config.name, `attesa ${waited} ms`, `lettura ${took} ms`);
          return settings;
        },
        ASKS_ONLY,
      );
    },

    configure: (printerId, change) =>
      withAdapter(
        printerId,
        async (adapter, config) => {
          const result = await (adapter.configure?.(change) ?? notOffered(config, NOT_OFFERED_TEXTS.configure));
          if (result.ok && change.kind === 'ereceipt' && adapter.verifySettings) {
            setting.noteOperatorChange(printerId, change.enabled);
          }
          return result;
        },
        ASKS_ONLY,
      ),

    readEreceiptOutcomes: (printerId) =>
      withAdapter(
        printerId,
        async (adapter, config) =>
          adapter.readEreceiptOutcomes?.() ?? notOffered(config, NOT_OFFERED_TEXTS.ereceiptOutcomes),
        ASKS_ONLY,
      ),
  };
}
