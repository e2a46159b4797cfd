// Codes in a job's `error`, which the hub's screens put into words. Any other text there is a sentence already.

export const LEDGER_REASON_TOO_OLD = 'too_old';
export const LEDGER_REASON_NO_PRINTER = 'no_printer';
export const LEDGER_REASON_NOT_FISCAL_HUB = 'not_fiscal_hub';
export const LEDGER_REASON_NO_COPY_ROUTE = 'no_copy_route';
/** Asked for on an earlier day: the operator prints or discards it. */
export const LEDGER_REASON_PREVIOUS_DAY = 'previous_day';
/** Another printer may have issued it already: the cloud says so, or it was asked for that and the answer never came. */
export const LEDGER_REASON_SERVER_UNCERTAIN = 'server_uncertain';
export const LEDGER_REASON_TERMINAL_CLAIM_LOST = 'terminal_claim_lost';
/** Refused with its lottery code: it can be printed without. */
export const LEDGER_REASON_LOTTERY_REFUSED = 'lottery_refused';
/** The app was closed while it printed. */
export const LEDGER_REASON_INTERRUPTED = 'interrupted_at_shutdown';

/** Printed or discarded: that is for somebody to say on the hub's page. */
export const isForOperator = (error: string | null): boolean =>
  error === LEDGER_REASON_PREVIOUS_DAY || error === LEDGER_REASON_SERVER_UNCERTAIN;
