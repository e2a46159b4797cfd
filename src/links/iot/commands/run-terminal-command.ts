import type { ReceiptOperations } from '../../../print/receipts/receipt-operations';
import { CLAIM_LOST_TEXT } from '../../../print/texts/off-reasons';
import type { LocalDb } from '../../../store/local-db';
import { readTerminalClaimLost } from '../../../store/settings/session-choice';
import { activeFiscalPrinterIds, printReports, type ReportingTill } from './print-reports';
import type { TerminalCommand, TerminalCommandAck } from './terminal-command';

export interface CommandedTill extends ReportingTill {
  readonly db: LocalDb;
  readonly receipts?: Pick<ReceiptOperations, 'printNow' | 'reroute'>;
}

/** Answers why it wasn't done; null when it was. */
type Run = (till: CommandedTill, command: TerminalCommand) => Promise<string | null>;

const runReport =
  (report: 'x' | 'z'): Run =>
  async (till, { kind }) => {
    if (till.fiscalPrinters.length === 0) return 'questa cassa non guida nessuna RT';
    return (await printReports(till, report, kind, activeFiscalPrinterIds(till))).error;
  };

type OnReceipts = (receipts: NonNullable<CommandedTill['receipts']>, ids: readonly string[]) => Promise<string | null>;

const runOnReceipts =
  (work: OnReceipts): Run =>
  async ({ receipts }, { paymentIds = [], receiptKind }) => {
    if (!receipts) return 'questa cassa non ha la stampa avviata';
    if (paymentIds.length === 0) return 'nessuno scontrino indicato';
    // As the ledger calls them.
    return work(receipts, receiptKind === 'void' ? paymentIds.map((id) => `${id}_void`) : paymentIds);
  };

const RUN: Record<TerminalCommand['kind'], Run> = {
  fiscal_report_x: runReport('x'),
  fiscal_close_z: runReport('z'),
  reroute_to_hub: runOnReceipts(async (receipts, ids) => {
    const result = await receipts.reroute(ids);
    return result.ok ? null : result.error;
  }),
  reprint_receipt: runOnReceipts(async (receipts, ids) => {
    const errors: string[] = [];
    for (const id of ids) {
      const result = await receipts.printNow(id);
      if (!result.ok) errors.push(result.error);
    }
    return errors.join(' · ') || null;
  }),
};

export async function runTerminalCommand(till: CommandedTill, command: TerminalCommand): Promise<TerminalCommandAck> {
  const { commandId, kind } = command;
  const error = readTerminalClaimLost(till.db) ? CLAIM_LOST_TEXT : await RUN[kind](till, command);
  return error === null ? { commandId, ok: true } : { commandId, ok: false, error };
}
