export type PrinterSendFailure =
  | 'unsupported_connection'
  | 'permission_denied'
  | 'bluetooth_disabled'
  | 'unreachable'
  | 'timeout'
  /** The printer took the sheet, but nobody knows whether it came out. */
  | 'sent_unconfirmed'
  | 'write_failed'
  | 'out_of_paper'
  | 'no_printer_detected'
  /** The location has it no longer. */
  | 'no_printer'
  /** It waited for its printer until nobody can want it any more. */
  | 'too_old';

/** How sending a sheet went; `detail` is for whoever reads the log. */
export type PrinterSendResult = { ok: true } | { ok: false; reason: PrinterSendFailure; detail?: string };
