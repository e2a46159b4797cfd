import { instantToWallClock } from '../../../src/domain/time/wall-clock';
import { twiceIssued } from '../../../src/print/ledger/twice-issued';
import type { LocalDb } from '../../../src/store/local-db';
import type { Cloud } from '../../cloud/cloud';
import { paymentOf, returnedPayments } from '../books/till-roll';
import { HOUSE } from '../people/menu';
import { DAY } from '../clockwork/timeline';
import type { Machine } from './machines';

const entry = (number: unknown, kind: string, cents: number) => `${Number(number)} ${kind} ${cents}`;

interface Printer extends Pick<Machine, 'memory'> {
  /** As the cloud knows it. */
  id: string;
  /** The Z reports of all that have stood in its place; its own when absent. */
  closes?: number;
}

const dayOf = (instant: number) => instantToWallClock(instant, 'Europe/Rome').slice(0, 10);

/** A hub that was off all evening prints after midnight: that belongs to the next day. */
const hasYesterdays = ({ documents, now }: Machine['memory'], zNumber: number): boolean =>
  documents.some((document) => document.zNumber === zNumber && dayOf(document.at) !== dayOf(now()));

interface TillDocument {
  id: string;
  isRecorded: number;
  number: string;
  kind: string;
  /** Null for what voids a receipt of the hub before: only its printer knows the amount. */
  cents: number | null;
}

/** The documents of a fiscal day, by number, as each of the three has them. What somebody has to settle counts as settled. */
function booksOf(
  cloud: Cloud,
  tills: readonly LocalDb[],
  { memory }: Printer,
  zNumber: number,
  askedAbout: readonly string[],
): Record<string, string[]> {
  const { payments, receipts } = cloud.state;
  const { serialNumber } = memory;
  const onTills = tills
    .flatMap((db) =>
      db.all<TillDocument>(
        `SELECT id, uploaded_at NOT NULL AS isRecorded, fiscal_number AS number, kind, amount_cents AS cents
          FROM print_ledger
          WHERE status = 'completed' AND printer_serial = ? AND CAST(z_rep_number AS INTEGER) = ?`,
        [serialNumber, zNumber],
      ),
    )
    .filter(({ id, isRecorded }) => isRecorded || askedAbout.includes(id))
    // A new hub has read in the cloud what the one before has printed.
    .filter(
      ({ id, number }, place, all) =>
        all.findIndex((one) => one.id === id && Number(one.number) === Number(number)) === place,
    );
  // The cloud never hears of a payment that went back to the guest, nor of its two documents.
  const returned = new Set(tills.flatMap(returnedPayments));
  const onPrinter = memory.documents.filter((document) => document.zNumber === zNumber);
  const printedCents = (number: string) => onPrinter.find((one) => one.number === Number(number))?.receipt.totalCents;
  const toEntry = ({ number, kind, cents }: TillDocument) => entry(number, kind, cents ?? printedCents(number) ?? 0);
  return {
    printer: onPrinter.map(({ number, kind, receipt }) => entry(number, kind, receipt.totalCents)),
    till: onTills.map(toEntry),
    cloud: receipts
      .where('locationId', HOUSE)
      .filter(({ numbers }) => numbers?.printerSerial === serialNumber && Number(numbers.zRepNumber) === zNumber)
      .map(({ numbers, kind, paymentId }) =>
        entry(numbers!.fiscalNumber, kind === 'void' ? 'void' : 'receipt', payments.get(paymentId)!.amountCents),
      )
      .concat(onTills.filter(({ id, isRecorded }) => !isRecorded || returned.has(paymentOf(id))).map(toEntry)),
  };
}

/** What the printer, the tills and the cloud tell differently of a day that is closed, and what none of them has settled. */
export function disputedDay(
  cloud: Cloud,
  tills: readonly LocalDb[],
  of: Printer,
  zNumber: number,
  askedAbout: readonly string[] = [],
): string[] {
  const { printer, ...others } = booksOf(cloud, tills, of, zNumber, askedAbout);
  // Somebody is told to void the first of two for one payment.
  for (const { amountCents } of tills.flatMap(twiceIssued).filter(({ printerId }) => printerId === of.id)) {
    const first = printer!.findIndex((one) => one.endsWith(` receipt ${amountCents}`) && !others.till!.includes(one));
    if (first >= 0) printer!.splice(first, 1);
  }
  const differing = Object.entries(others).flatMap(([who, documents]) => [
    ...printer!.filter((document) => !documents.includes(document)).map((one) => `${who} lacks ${one}`),
    ...documents.filter((document) => !printer!.includes(document)).map((one) => `only ${who} has ${one}`),
    ...(new Set(documents).size < documents.length ? [`${who} has a document twice`] : []),
  ]);
  // What was left to the hub is the hub's.
  const open = tills
    .flatMap((db) =>
      db.all<{ id: string; status: string; error: string }>(
        `SELECT id, status, error FROM print_ledger WHERE status NOT IN ('completed', 'rerouted')`,
      ),
    )
    .map(({ id, status, error }) => `${id} is still ${status}: ${error}`);
  // Whoever makes the copies may take a day for them.
  const yesterday = new Date(Date.now() - DAY).toISOString();
  const uncopied = tills
    .flatMap((db) =>
      db.all<{ id: string }>('SELECT id FROM print_ledger WHERE digital_copy_pending_since < ?', [yesterday]),
    )
    .map(({ id }) => `${id} still waits for its digital copy`);
  const closes = cloud.state.fiscalDayCloses.where('locationId', HOUSE).filter(({ printerId }) => printerId === of.id);
  const { closures } = of.memory;
  const closesMade = of.closes ?? closures;
  return [
    ...differing,
    ...open,
    ...uncopied,
    ...(closures < zNumber && hasYesterdays(of.memory, zNumber) ? ['the day was never closed'] : []),
    ...(closes.length === closesMade ? [] : [`the cloud has heard of ${closes.length} of ${closesMade} closures`]),
  ].map((problem) => `${of.id}, Z ${zNumber}: ${problem}`);
}
