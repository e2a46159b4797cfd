import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { ZReportSummary } from '../../../printers/fiscal/readings/records';
import type { CommandRecord } from '../../../sync/outbox/commands/command-record';
import { recordFiscalDayCloseCommand, recordFiscalZReportCommand } from '../../../sync/outbox/commands/fiscal-commands';
import { enqueue } from '../../../sync/outbox/queue/enqueue';
import type { StackCore } from '../../stack/stack-core';

export type ZReports = ReturnType<typeof createZReports>;

/** What the cloud hears of closed fiscal days. The day is closed whether it hears it or not. */
export function createZReports({ db, locationId, terminalId, kick }: StackCore) {
  const savers = new Map<string, boolean>();

  function report(failure: string, command: () => CommandRecord): void {
    try {
      enqueue(db, command());
      kick();
    } catch (error) {
      log.error(failure, messageOf(error));
    }
  }

  return {
    recordClose: (printerId: string, { zRepNumber, at }: Pick<FiscalResult, 'zRepNumber' | 'at'>) =>
      report('chiusura fiscale: riuscita sulla RT, ma non accodata per il server', () =>
        recordFiscalDayCloseCommand({ locationId, printerId, terminalId, zNumber: zRepNumber ?? null, closedAt: at }),
      ),
    recordReport: (printerId: string, summary: ZReportSummary) =>
      report('chiusura Z: letta dalla RT, ma non accodata per il server', () =>
        recordFiscalZReportCommand({ locationId, printerId, terminalId, report: summary }),
      ),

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
