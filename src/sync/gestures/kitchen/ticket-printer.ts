import type { OrderTicketPayload } from './order-ticket';

export type TicketPrintResult =
  | { status: 'queued' | 'already_known' }
  | { status: 'no_printer' | 'skipped'; reason: string };

/**
 * Takes on the sheet, in the transaction of the gesture that sends it: a till that goes dark right after has both or
 * neither. The paper comes when the gesture is committed.
 */
export type TicketPrinter = (ticket: OrderTicketPayload) => TicketPrintResult;

export const NO_PRINTER_NOTICE =
  'Nessuna stampante è instradata su questa cassa: le righe sono andate in cucina, ma non è uscito nessun foglio.';

export const NOT_PRINTING_TEXT = 'la stampa non è avviata su questo dispositivo';

let active: TicketPrinter | null = null;

/** For as long as this device prints kitchen sheets; null when it stops. */
export function setActiveTicketPrinter(printer: TicketPrinter | null): void {
  active = printer;
}

export const isTicketPrinterActive = (): boolean => active !== null;

export const printOrderTicket: TicketPrinter = (ticket) =>
  active?.(ticket) ?? { status: 'skipped', reason: NOT_PRINTING_TEXT };
