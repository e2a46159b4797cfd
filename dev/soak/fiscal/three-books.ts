import type { LocalDb } from '../../../src/store/local-db';
import type { Cloud } from '../../cloud/cloud';
import { HOUSE } from '../people/menu';
import type { Machine } from './machines';

const entry = (number: unknown, kind: string, cents: number) => `${Number(number)} ${kind} ${cents}`;

/** The documents of a fiscal day, by number, as each of the three has them. */
function booksOf(cloud: Cloud, db: LocalDb, { memory }: Machine, zNumber: number): Record<string, string[]> {
  const { payments, receipts } = cloud.state;
  return {
    printer: memory.documents
      .filter((document) => document.zNumber === zNumber)
      .map(({ number, kind, receipt }) => entry(number, kind, receipt.totalCents)),
    till: db
      .all<{ number: string; kind: string; cents: number }>(
        `SELECT fiscal_number AS number, kind, amount_cents AS cents FROM print_ledger
          WHERE status = 'completed' AND uploaded_at NOT NULL AND CAST(z_rep_number AS INTEGER) = ?`,
        [zNumber],
      )
      .map(({ number, kind, cents }) => entry(number, kind, cents)),
    cloud: receipts
      .where('locationId', HOUSE)
      .filter(({ numbers }) => numbers !== null && Number(numbers.zRepNumber) === zNumber)
      .map(({ numbers, kind, paymentId }) =>
        entry(numbers!.fiscalNumber, kind === 'void' ? 'void' : 'receipt', payments.get(paymentId)!.amountCents),
      ),
  };
}

/** What the printer, the till and the cloud tell differently of a day that is closed, and what none of them has settled. */
export function disputedDay(cloud: Cloud, db: LocalDb, machine: Machine, zNumber: number): string[] {
  const { printer, ...others } = booksOf(cloud, db, machine, zNumber);
  const differing = Object.entries(others).flatMap(([who, documents]) => [
    ...printer!.filter((document) => !documents.includes(document)).map((one) => `${who} lacks ${one}`),
    ...documents.filter((document) => !printer!.includes(document)).map((one) => `only ${who} has ${one}`),
    ...(new Set(documents).size < documents.length ? [`${who} has a document twice`] : []),
  ]);
  const open = db
    .all<{ id: string; status: string; error: string }>(
      `SELECT id, status, error FROM print_ledger WHERE status <> 'completed'`,
    )
    .map(({ id, status, error }) => `${id} is still ${status}: ${error}`);
  const uncopied = db
    .all<{ id: string }>('SELECT id FROM print_ledger WHERE digital_copy_pending_since NOT NULL')
    .map(({ id }) => `${id} still waits for its digital copy`);
  const closes = cloud.state.fiscalDayCloses.where('locationId', HOUSE).length;
  return [
    ...differing,
    ...open,
    ...uncopied,
    ...(printer!.length === 0 ? ['the day has no documents'] : []),
    ...(closes === machine.memory.closures ? [] : [`the cloud has heard of ${closes} closures`]),
  ].map((problem) => `Z ${zNumber}: ${problem}`);
}
