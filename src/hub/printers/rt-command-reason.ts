import { COMMAND_IN_PROGRESS_TEXT, PRINTER_OFF_TEXT } from '../../print/texts/off-reasons';
import { resolveFiscalPrinter } from '../../printers/fiscal/resolve-printer';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';

export const FISCAL_CLOSE_NOT_ALLOWED_TEXT = 'La chiusura fiscale la fanno titolare e manager';

interface RtCommand {
  busy: boolean;
  printer: CatalogFiscalPrinter;
}

/** Why a fiscal printer can't be told anything now; null when it can. */
export function rtCommandReason({ busy, printer }: RtCommand): string | null {
  if (busy) return COMMAND_IN_PROGRESS_TEXT;
  if (!printer.enabled) return PRINTER_OFF_TEXT;
  const resolved = resolveFiscalPrinter(printer);
  return resolved.ok ? null : resolved.reason;
}

export const fiscalReportReason = ({
  canCloseFiscalDay,
  ...command
}: RtCommand & { canCloseFiscalDay: boolean }): string | null =>
  canCloseFiscalDay ? rtCommandReason(command) : FISCAL_CLOSE_NOT_ALLOWED_TEXT;
