/** A refusal, by the number that the printer gives it. */
export class PrinterError extends Error {
  readonly status: number;

  constructor(status: number) {
    super(`status ${status}`);
    this.status = status;
  }
}

export const REFUSED = {
  offline: 3,
  sequence: 11,
  missing: 12,
  wrongValue: 13,
  unknownCommand: 16,
  notNow: 17,
  noOperator: 25,
  wrongFiscalId: 30,
  notActivated: 34,
  alreadyVoided: 39,
  notVoidable: 41,
} as const;
