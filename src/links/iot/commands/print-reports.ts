import { messageOf } from '../../../domain/message-of';
import { NO_FISCAL_PRINTER_TEXT } from '../../../print/texts/off-reasons';
import type { AdapterCapabilities } from '../../../printers/fiscal/fiscal-make';
import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';

/** What X and Z reports take of the print stack. */
export interface ReportingTill {
  /** Those that this till drives. */
  readonly fiscalPrinters: readonly Pick<CatalogFiscalPrinter, 'id' | 'name' | 'enabled'>[];
  readonly fiscal: {
    /** Null when the printer's settings don't say how to speak to it. */
    capabilities(printerId: string): AdapterCapabilities | null;
    xReport(printerId: string): Promise<unknown>;
    zReport(printerId: string): Promise<unknown>;
  };
  /** Why the printer's day can't be closed now. */
  dayCloseObstacle?(printerId: string): string | null;
  /** The automatic closure, which a Z must not run into. */
  readonly closure?: { manualZ(printerId: string, run: () => Promise<unknown>): Promise<unknown> };
}

export interface ReportOutcome {
  /** Absent when no printer was asked. */
  detail?: { done: number; failed: number; failedPrinters: string[] };
  /** Null when every printer has printed. */
  error: string | null;
}

/** Why the printer can't be told anything; null when it can. */
export function fiscalRefusal({ fiscalPrinters, fiscal }: ReportingTill, printerId: string): string | null {
  const printer = fiscalPrinters.find(({ id }) => id === printerId);
  if (!printer) return `nessuna stampante fiscale con id ${printerId}`;
  if (!printer.enabled) return `«${printer.name}» è disattivata`;
  return fiscal.capabilities(printerId) ? null : `«${printer.name}» non ha un vendor impostato: non si può usare`;
}

export const activeFiscalPrinterIds = ({ fiscalPrinters }: ReportingTill): string[] =>
  fiscalPrinters.filter(({ enabled }) => enabled).map(({ id }) => id);

const REPORTS = {
  x: ({ fiscal }: ReportingTill, id: string) => fiscal.xReport(id),
  z: ({ fiscal, closure }: ReportingTill, id: string) =>
    closure ? closure.manualZ(id, () => fiscal.zReport(id)) : fiscal.zReport(id),
};

/** One printer after the other; one that fails doesn't keep the next from printing. The label begins the error. */
export async function printReports(
  till: ReportingTill,
  report: keyof typeof REPORTS,
  label: string,
  printerIds: readonly string[],
): Promise<ReportOutcome> {
  const obstacle = (id: string) => (report === 'z' && till.dayCloseObstacle?.(id)) || null;
  const refusals = new Map(printerIds.map((id) => [id, fiscalRefusal(till, id) ?? obstacle(id)]));
  const refused = [...refusals.values()].filter((refusal) => refusal !== null);
  const accepted = printerIds.filter((id) => refusals.get(id) === null);
  if (accepted.length === 0) {
    return { error: refused.join(' · ') || NO_FISCAL_PRINTER_TEXT };
  }
  const failures: { id: string; message: string }[] = [];
  for (const id of accepted) {
    await REPORTS[report](till, id).catch((error) => failures.push({ id, message: messageOf(error) }));
  }
  const failed = failures.length;
  const done = accepted.length - failed;
  const errors = failed > 0 ? [`${label}: ${done} riuscite, ${failed} no — ${failures[0]!.message}`] : [];
  return {
    detail: { done, failed, failedPrinters: failures.map(({ id }) => id) },
    error: [...errors, ...refused].join(' · ') || null,
  };
}
