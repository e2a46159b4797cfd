import { parseJson } from '../../domain/json';
import { isOrderTicketPayload } from '../../printers/sheets/ticket-payload';
import { ticketPlaceLabel } from '../../printers/sheets/ticket-header';
import type { LocalDb } from '../../store/local-db';
import { describeEntry } from '../../ui/alerts/hub/hub-alert-texts';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerFailed, ledgerNeedsCheck, ledgerPrinting, ledgerQueued } from '../ledger/ledger-reads';
import {
  LEDGER_REASON_INTERRUPTED,
  LEDGER_REASON_LOTTERY_REFUSED,
  LEDGER_REASON_PREVIOUS_DAY,
  LEDGER_REASON_SERVER_UNCERTAIN,
} from '../ledger/ledger-reasons';
import { doubtText, failureText, waitingText } from './unsettled-texts';

/** A print job that didn't simply come out. */
export interface UnsettledJob {
  id: string;
  /** "waiting": the till tries again by itself. "doubtful": it may be on paper. "failed": it isn't. */
  state: 'waiting' | 'doubtful' | 'failed';
  isFiscal: boolean;
  /** The printer won't have the receipt with its lottery code. */
  isLotteryRefused: boolean;
  title: string;
  /** Whose dishes are on a kitchen sheet, and which. */
  dishes: string | null;
  problem: string;
}

/** Those are asked about by themselves: whether they still print isn't for this till alone to say. */
const DECISIONS: readonly (string | null)[] = [LEDGER_REASON_PREVIOUS_DAY, LEDGER_REASON_SERVER_UNCERTAIN];

/**
 * What somebody has to know of what was to be printed, in the order in which it was asked for. `fiscalTrouble` is why the
 * fiscal printers print nothing.
 */
export function readUnsettledJobs(db: LocalDb, fiscalTrouble: string | null): UnsettledJob[] {
  const jobs = [
    ...(fiscalTrouble === null ? [] : heldDocuments(db, fiscalTrouble)),
    // A fiscal document in a printer's hands hasn't failed yet.
    ...ledgerPrinting(db)
      .filter(({ kind, error }) => !isUploadableKind(kind) && error !== null && error !== LEDGER_REASON_INTERRUPTED)
      .map((job) => unsettled(job, 'waiting', waitingText(job.error))),
    ...ledgerNeedsCheck(db).map((job) => unsettled(job, 'doubtful', doubtText(job))),
    ...ledgerFailed(db)
      .filter(({ error }) => !DECISIONS.includes(error))
      .map((job) => unsettled(job, 'failed', failureText(job.error))),
  ];
  return jobs.sort((one, other) => (one.at < other.at ? -1 : 1)).map(({ at: _at, ...job }) => job);
}

const heldDocuments = (db: LocalDb, trouble: string) =>
  ledgerQueued(db)
    .filter(({ kind }) => isUploadableKind(kind))
    .map((job) => unsettled(job, 'waiting', trouble));

const unsettled = (job: PrintLedgerEntry, state: UnsettledJob['state'], problem: string) => ({
  id: job.id,
  state,
  isFiscal: isUploadableKind(job.kind),
  isLotteryRefused: job.error === LEDGER_REASON_LOTTERY_REFUSED,
  title: describeEntry(job),
  dishes: dishesOf(job),
  problem: `${problem[0]!.toUpperCase()}${problem.slice(1)}.`,
  at: job.jobAt,
});

function dishesOf({ payload }: PrintLedgerEntry): string | null {
  const ticket = parseJson(payload);
  if (!isOrderTicketPayload(ticket)) return null;
  // Covers and courses are nobody's to cook.
  const dishes = ticket.items.filter(({ primaryDepartmentIds }) => primaryDepartmentIds.length > 0);
  return `${ticketPlaceLabel(ticket.tableName)}: ${dishes.map(({ quantity, name }) => `${quantity} ${name}`).join(', ')}`;
}
