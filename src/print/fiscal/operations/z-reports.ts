import { parseJsonRecord } from '../../../domain/json';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { ZReportSummary } from '../../../printers/fiscal/readings/records';
import { settingKeyFor } from '../../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../../store/settings/settings';
import type { CommandRecord } from '../../../sync/outbox/commands/command-record';
import { recordFiscalDayCloseCommand, recordFiscalZReportCommand } from '../../../sync/outbox/commands/fiscal-commands';
import { enqueue } from '../../../sync/outbox/queue/enqueue';
import { ledgerDayBegan, ledgerLastFiscalOnPrinter } from '../../ledger/ledger-reads';
import { noteLedger, unlessSettled } from '../../stack/note-ledger';
import type { StackCore } from '../../stack/stack-core';
import { isWithin } from '../is-within';
import { countedZ } from './counted-z';

/** So long a printer may take over its Z. */
const Z_DURATION_MS = 120_000;

/** So soon somebody asks again for a Z that seems to have gone wrong. */
const ASKED_AGAIN_MS = 15 * 60_000;

/** What this till knows of a printer's closures. */
interface Closures {
  /** The last one that the cloud hears of from here. */
  recorded: number | null;
  /** Of the printer that made it: another one may stand there since, and its Z reports may have the old one's numbers. */
  recordedSerial?: string | null;
  /** A Z that was sent, and of which nobody knows yet what came. */
  begun: BegunZ | null;
}

interface BegunZ {
  before: number;
  serialNumber?: string | null;
  at: string;
}

export type ZReports = ReturnType<typeof createZReports>;

/** What the cloud hears of closed fiscal days: each once, whoever closed it, and also when the till went dark meanwhile. */
export function createZReports({ db, locationId, terminalId, now, kick }: StackCore) {
  const savers = new Map<string, boolean>();
  /** A Z that was made, though whoever asked for it heard that it wasn't. */
  const unheard = new Map<string, FiscalResult>();
  const keyOf = (printerId: string) => settingKeyFor('fiscalClosures', printerId);

  const closuresOf = (printerId: string): Closures => ({
    recorded: null,
    begun: null,
    ...parseJsonRecord<Closures>(readSetting(db, keyOf(printerId))),
  });
  const note = (printerId: string, changes: Partial<Closures>) =>
    writeSetting(db, keyOf(printerId), JSON.stringify({ ...closuresOf(printerId), ...changes }));

  const report = (tell: () => CommandRecord | null) => (): true => {
    db.transaction(() => {
      const command = tell();
      if (command) enqueue(db, command);
    });
    kick();
    return true;
  };

  /** Fails when the disk does: whoever closed the day tries again. */
  function recordClose(
    printerId: string,
    { zRepNumber, at, printerSerialNumber }: Pick<FiscalResult, 'zRepNumber' | 'at' | 'printerSerialNumber'>,
  ): void {
    const tell = report(() => {
      const { recorded, recordedSerial, begun } = closuresOf(printerId);
      const serialNumber = printerSerialNumber ?? begun?.serialNumber ?? serialOf(printerId);
      const number = Number(zRepNumber) || (begun && begun.before + 1);
      const isSamePrinter = (recordedSerial ?? serialNumber) === serialNumber;
      const isKnown = number !== null && number === recorded && isSamePrinter;
      note(printerId, { recorded: number, recordedSerial: serialNumber, begun: null });
      if (isKnown) return null;
      const on = { locationId, printerId, terminalId };
      return recordFiscalDayCloseCommand({ ...on, zNumber: zRepNumber ?? null, closedAt: at, serialNumber });
    });
    unlessSettled('chiusura fiscale: riuscita sulla RT, ma non accodata per il server', tell);
  }

  const serialOf = (printerId: string) => ledgerLastFiscalOnPrinter(db, printerId)?.printerSerial ?? null;

  return {
    recordClose,
    /** The last one that the printer has written down. A device that is gone may have made it, and never told. */
    recordReport(printerId: string, summary: ZReportSummary): void {
      const { serialNumber, zNumber, closedAt } = summary;
      const tell = report(() => {
        if (serialNumber !== null && (serialOf(printerId) ?? serialNumber) === serialNumber) {
          const at = new Date(closedAt).toISOString();
          recordClose(printerId, { zRepNumber: zNumber, at, printerSerialNumber: serialNumber });
        }
        return recordFiscalZReportCommand({ locationId, printerId, terminalId, report: summary });
      });
      noteLedger('chiusura Z: letta dalla RT, ma non accodata per il server', tell);
    },

    /** Fails when it can't be stored: then the printer must not get its Z. */
    noteBegun: (printerId: string, begun: BegunZ): void => note(printerId, { begun }),
    isBegun: (printerId: string): boolean => closuresOf(printerId).begun !== null,
    /** The printer was read since a Z was sent. Answers whether it shows one that nobody had heard of. */
    settleBegun(printerId: string, closures: number): boolean {
      const { begun } = closuresOf(printerId);
      if (!begun) return false;
      const isMade = closures > begun.before;
      if (isMade) {
        // Others may have closed later days since, and have told of those.
        const made = countedZ({ closures: begun.before + 1, serialNumber: begun.serialNumber ?? null }, begun.at);
        recordClose(printerId, made);
        unheard.set(printerId, made);
      } else if (!isWithin(Z_DURATION_MS, Date.parse(begun.at), now().getTime())) note(printerId, { begun: null });
      return isMade;
    },

    /** The Z that somebody means who asks for another before the printer has begun its new day. */
    takeUnheard(printerId: string): FiscalResult | null {
      const made = unheard.get(printerId);
      unheard.delete(printerId);
      if (!made || !isWithin(ASKED_AGAIN_MS, Date.parse(made.at), now().getTime())) return null;
      if (ledgerDayBegan(db, printerId, Number(made.zRepNumber) + 1) !== null) return null;
      return made;
    },

    /** Whether the printer keeps its Z reports; null while nobody knows. */
    isSavedBy: (printerId: string) => savers.get(printerId) ?? null,
    noteSaving(printerId: string, saves: boolean | null): void {
      if (saves === null) savers.delete(printerId);
      else savers.set(printerId, saves);
    },
  };
}

export async function asksWhetherSaved(adapter: FiscalAdapter): Promise<boolean | null> {
  try {
    return (await adapter.readZReportSaving?.()) ?? null;
  } catch {
    return null;
  }
}
