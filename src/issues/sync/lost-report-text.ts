/*
 * Says in one sentence which fiscal record the cloud lacks when a command about the fiscal printer
 * isn't sent. The command's kind picks a phrase that is filled from its own input, and the time at
 * which it occurred gives the day and the hour.
 */
import { joined } from '../../domain/joined';
import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { houseDay } from '../../domain/time/house-zone';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { inputOf } from '../../sync/outbox/queue/queued-command';
import { dayAndMonth } from '../../ui/kit/text/days';

/**
 * One shape for the inputs of three kinds, so every field is optional and each phrase takes those
 * it needs.
 */
interface Report {
  zNumber?: string;
  grossCents?: number;
  fiscalNumber?: string;
}

/**
 * Partial, so that a kind without an entry gives undefined and lostReportText falls back to
 * «quello che ha fatto la stampante».
 */
const WHAT: Partial<Record<string, (report: Report) => string>> = {
  recordFiscalDayClose: ({ zNumber }) => joined(' ', 'la chiusura fiscale', zNumber),
  recordFiscalZReport: ({ zNumber, grossCents = 0 }) => `il rapporto Z ${zNumber}, di ${formatCents(grossCents)},`,
  recordPrintedReceipt: ({ fiscalNumber }) => `il documento ${fiscalNumber}`,
};

/** What the books in the cloud lack when nobody tells them what a fiscal printer did. */
export function lostReportText(command: FlaggedCommand): string {
  const { kind, occurredAt } = command;
  const what = WHAT[kind]?.(inputOf<Report>(command)) ?? 'quello che ha fatto la stampante';
  // The day goes through houseDay and so isn't the UTC one by default: 2026-03-01T22:10Z reads
  // «del 01/03 alle 23:10».
  const when = `del ${dayAndMonth(houseDay(Date.parse(occurredAt)))} alle ${clockTime(occurredAt)}`;
  return `Su Brimel manca ${what} ${when}: resta sul foglio e nella memoria della stampante fiscale. L’ufficio lo legge fra le anomalie.`;
}
