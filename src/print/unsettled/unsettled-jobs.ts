import type { SalesChannel } from '../../api/schema-enums';
import { joined } from '../../domain/joined';
import { parseJson } from '../../domain/json';
import { orderPlaceText } from '../../orders/order-texts';
import { isOrderTicketPayload } from '../../printers/sheets/ticket-payload';
import { readPrinters } from '../../store/catalogue/readers/printers';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { isAgeUnsure, isJobTooOld } from '../fiscal/job-age';
import { elsewhereText, hubMayTake, isFromElsewhere } from '../fiscal/job-location';
import type { HeldUp } from '../device-queue/print-queue';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerFailed, ledgerNeedsCheck, ledgerPrinting, ledgerQueued } from '../ledger/ledger-reads';
import { isForOperator, LEDGER_REASON_INTERRUPTED, LEDGER_REASON_LOTTERY_REFUSED } from '../ledger/ledger-reasons';
import { owedReceipts } from '../ledger/owed-receipts';
import { isDeliveryNotePreBill } from '../pre-bills/ledger-pre-bills';
import { notPrinting, type Standstill } from '../texts/standstill-texts';
import { describeEntry } from '../texts/describe-job';
import { failedReasonText } from '../texts/failed-reason-text';
import type { JobAnswerName } from './job-answers';
import {
  A_PRINTER,
  ASKS_THE_CLOUD,
  ELSEWHERE,
  OLD_SHEET,
  doubtText,
  notTakenOnText,
  waitingText,
} from './unsettled-texts';

/** A print job that didn't simply come out. */
export interface UnsettledJob {
  id: string;
  isFiscal: boolean;
  title: string;
  /** Whose dishes are on a kitchen sheet, and which. */
  dishes: string | null;
  problem: string;
  /** None while the till tries again by itself. */
  answers: readonly JobAnswerName[];
  /** What it waits for, in a few words; null when somebody has to say something. */
  waitsFor: string | null;
}

export interface PrintingTill {
  locationId: string;
  /** Why the fiscal printers print nothing. */
  fiscalTrouble: Standstill | null;
  isFiscalHub: boolean;
  /** The sheets that wait for a printer that doesn't take them. */
  heldUp: ReadonlyMap<string, HeldUp>;
}

/** What somebody has to know of what was to be printed, in the order in which it was asked for. */
export function readUnsettledJobs(db: LocalDb, till: PrintingTill): UnsettledJob[] {
  const { locationId, fiscalTrouble, isFiscalHub, heldUp } = till;
  const nameOf = ({ printerId }: PrintLedgerEntry) =>
    readPrinters(db, locationId).find(({ id }) => id === printerId)?.name ?? null;
  const ofLocation = (job: PrintLedgerEntry) => !isFromElsewhere(job, locationId);
  const jobs = [
    ...[...ledgerQueued(db), ...ledgerFailed(db)]
      .filter((job) => isUploadableKind(job.kind) && !ofLocation(job))
      .map((job) => unsettled(job, elsewhereText(db, job), hubMayTake(db, job) ? ['leaveToHub'] : [], ELSEWHERE)),
    ...heldDocuments(ledgerQueued(db).filter(ofLocation), fiscalTrouble),
    ...owedReceipts(db).map((receipt) =>
      unsettled({ ...receipt, kind: 'receipt' }, notTakenOnText(receipt), ['isSettled']),
    ),
    // A fiscal document in a printer's hands hasn't failed yet, and the pre-bills of delivery notes have an alert of their own.
    ...[...ledgerPrinting(db), ...ledgerQueued(db)]
      .filter((job) => !isUploadableKind(job.kind) && !isDeliveryNotePreBill(job))
      .flatMap((job) => {
        if (!heldUp.has(job.id) && isAgeUnsure(job, houseNow()))
          return unsettled(job, OLD_SHEET, ['printSheet', 'dropSheet']);
        const { reason, printer = nameOf(job) } = heldUp.get(job.id) ?? {
          reason: job.status === 'printing' ? job.error : null,
        };
        if (reason === null || reason === LEDGER_REASON_INTERRUPTED) return [];
        return unsettled(job, waitingText(reason, printer), [], printer === null ? A_PRINTER : notPrinting(printer));
      }),
    ...ledgerNeedsCheck(db).map((job) =>
      unsettled(job, doubtText(job), isUploadableKind(job.kind) ? ['checkDocument'] : ['isNotOut', 'isOut']),
    ),
    // What is for the operator to decide has an alert of its own, too.
    ...ledgerFailed(db)
      .filter((job) => !isForOperator(job.error) && ofLocation(job))
      .map((job) => unsettled(job, failedReasonText(job.error), answersAfterFailure(job, isFiscalHub))),
  ];
  return jobs.sort((one, other) => (one.at < other.at ? -1 : 1)).map(({ at: _at, ...job }) => job);
}

/** Everything else comes out by itself, or somebody is asked about it. */
export const waitsForPrinter = ({ waitsFor }: Pick<UnsettledJob, 'waitsFor'>): boolean =>
  waitsFor !== null && waitsFor !== ELSEWHERE && waitsFor !== ASKS_THE_CLOUD.label;

/** Whoever has paid is owed a receipt, whatever became of it so far, unless the sale never was. */
function answersAfterFailure({ kind, error }: PrintLedgerEntry, isFiscalHub: boolean): JobAnswerName[] {
  if (!isUploadableKind(kind)) return ['printSheet', 'dropSheet'];
  const answers: JobAnswerName[] = ['printDocument', 'discardDocument'];
  if (error === LEDGER_REASON_LOTTERY_REFUSED) answers.push('printWithoutLottery');
  if (kind === 'receipt' && !isFiscalHub) answers.push('leaveToHub');
  return answers;
}

/** Until then it may be on its way. */
const SOON_MINUTES = 5;

/** Documents that no printer gets now, although nothing is wrong with them. */
function heldDocuments(queued: readonly PrintLedgerEntry[], trouble: Standstill | null) {
  const waitsForCloud = ({ admittedAt, jobAt }: PrintLedgerEntry) =>
    admittedAt === null && isJobTooOld(jobAt, houseNow(), SOON_MINUTES);
  return queued
    .filter(({ kind }) => isUploadableKind(kind))
    .flatMap((job) => {
      const why = trouble ?? (waitsForCloud(job) ? ASKS_THE_CLOUD : null);
      return why === null ? [] : unsettled(job, why.text, [], why.label);
    });
}

type Told = Pick<PrintLedgerEntry, 'id' | 'kind' | 'amountCents' | 'jobAt'> &
  Partial<Pick<PrintLedgerEntry, 'payload'>>;

const unsettled = (job: Told, problem: string, answers: readonly JobAnswerName[], waitsFor: string | null = null) => ({
  id: job.id,
  isFiscal: isUploadableKind(job.kind),
  title: describeEntry(job),
  dishes: dishesOf(job),
  problem: `${problem[0]!.toUpperCase()}${problem.slice(1)}${problem.endsWith('?') ? '' : '.'}`,
  answers,
  waitsFor,
  at: job.jobAt,
});

/** Whose dishes are on a kitchen sheet; null for any other job. */
export function readSheet(payload: string | undefined) {
  const ticket = parseJson(payload ?? null);
  if (!isOrderTicketPayload(ticket)) return null;
  // Covers and courses are nobody's to cook. Where nothing has a department, everything that was ordered is named.
  const ordered = ticket.items.filter(({ courseMarker, isCover }) => !courseMarker && !isCover);
  const cooked = ordered.filter(({ primaryDepartmentIds }) => primaryDepartmentIds.length > 0);
  const dishes = cooked.length > 0 ? cooked : ordered;
  const { orderId, tableName, channel, customerName } = ticket;
  const awayOrCounter = joined(' · ', orderPlaceText(false, null, channel as SalesChannel), customerName);
  return {
    orderId,
    // "1: 1 Polpo" would be read as a number of dishes.
    place: /^\d+$/.test(tableName ?? '') ? `Tavolo ${tableName}` : tableName || awayOrCounter,
    dishes: dishes.map(({ quantity, name }) => `${quantity} ${name}`).join(', '),
  };
}

function dishesOf({ payload }: Told): string | null {
  const sheet = readSheet(payload);
  return sheet && `${sheet.place}: ${sheet.dishes}`;
}
