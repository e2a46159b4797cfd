import type { DigitalCopySchedule } from '../../../printers/fiscal/fiscal-make';
import { DIGITAL_COPY_SCHEDULE, MAKES } from '../../../printers/fiscal/makes';
import type { FiscalVendor } from '../../../printers/fiscal/printer-config';
import type { DigitalCopyResult } from '../../../printers/fiscal/readings/digital-receipts';

export const DIGITAL_COPY_MAX_BYTES = 1_048_576;

export const digitalCopyScheduleOf = (vendor: FiscalVendor | null): DigitalCopySchedule =>
  vendor === null ? DIGITAL_COPY_SCHEDULE : MAKES[vendor].digitalCopies;

export const digitalCopyMayWaitToSend = (vendor: FiscalVendor | null): boolean =>
  vendor !== null && MAKES[vendor].keepsCopiesToSend;

export const digitalCopyWindowMs = ({ firstDelayMs, retryDelaysMs }: DigitalCopySchedule): number =>
  retryDelaysMs.reduce((sum, delay) => sum + delay, firstDelayMs);

const minutesOf = (schedule: DigitalCopySchedule) => Math.round(digitalCopyWindowMs(schedule) / 60_000);

export type DigitalCopyContent = Extract<DigitalCopyResult, { kind: 'link' | 'file' }>;

/** What follows from an answer that settles the matter. */
export type SettledCopy = { kind: 'upload'; copy: DigitalCopyContent } | { kind: 'give_up'; reason: string };
export type DigitalCopyStep = SettledCopy | { kind: 'retry'; afterMs: number } | { kind: 'to_send' };

/** Null for an answer that leaves the copy open. */
export function settledCopyOf(result: DigitalCopyResult): SettledCopy | null {
  switch (result.kind) {
    case 'failed':
      return { kind: 'give_up', reason: result.reason };
    case 'file': {
      const size = bytesOf(result.base64);
      return size > DIGITAL_COPY_MAX_BYTES
        ? { kind: 'give_up', reason: `copia digitale di ${size} byte, oltre il limite di 1 MB` }
        : { kind: 'upload', copy: result };
    }
    case 'link':
      return { kind: 'upload', copy: result };
    default:
      return null;
  }
}

/** `attempt` counts from 0. */
export function nextDigitalCopyStep(
  result: DigitalCopyResult,
  attempt: number,
  schedule: DigitalCopySchedule = DIGITAL_COPY_SCHEDULE,
): DigitalCopyStep {
  const settled = settledCopyOf(result);
  if (settled) return settled;
  const afterMs = schedule.retryDelaysMs[attempt];
  if (afterMs !== undefined) return { kind: 'retry', afterMs };
  if (result.kind === 'to_send') return { kind: 'to_send' };
  const lastError = 'detail' in result && result.detail ? ` (ultimo errore: ${result.detail})` : '';
  const reason = `la RT non ha consegnato la copia digitale in ${minutesOf(schedule)} minuti${lastError}`;
  return { kind: 'give_up', reason };
}

/** By the length of the text: a large file is never decoded for it. */
const bytesOf = (base64: string) => Math.floor((base64.length * 3) / 4) - /=?=?$/.exec(base64)![0].length;

export type ResumePlan = { kind: 'resume'; attempt: number; waitMs: number } | { kind: 'expired' };

/** Where a collection stands that the till interrupted by being closed. */
export function resumePlan({ firstDelayMs, retryDelaysMs }: DigitalCopySchedule, elapsedMs: number): ResumePlan {
  const elapsed = Math.max(0, elapsedMs);
  let askedAt = firstDelayMs;
  let attempt = 0;
  // An unreadable time has passed long ago.
  while (!(askedAt >= elapsed)) {
    const delay = retryDelaysMs[attempt++];
    if (delay === undefined) return { kind: 'expired' };
    askedAt += delay;
  }
  return { kind: 'resume', attempt, waitMs: askedAt - elapsed };
}
