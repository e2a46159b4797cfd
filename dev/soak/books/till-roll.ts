import type { LocalDb } from '../../../src/store/local-db';
import { twiceIssued } from '../../../src/print/ledger/twice-issued';
import { PAYMENT_RETURNED_RULE } from '../../../src/sync/outbox/queue/command-state';
import type { Cloud } from '../../cloud/cloud';
import type { Machine } from '../fiscal/machines';
import { HOUSE } from '../people/menu';

interface LedgerRow {
  id: string;
  kind: string;
  status: string;
  error: string | null;
  /** The cloud has its numbers. */
  isRecorded: number;
  amountCents: number;
  serial: string | null;
  z: string | null;
  number: string | null;
}

const rowsOf = (db: LocalDb) =>
  db.all<LedgerRow>(
    `SELECT id, kind, status, error, uploaded_at NOT NULL AS isRecorded, amount_cents AS amountCents,
        printer_serial AS serial, z_rep_number AS z, fiscal_number AS number FROM print_ledger`,
  );

const nameOf = (serial: string | null, z: unknown, number: unknown) => `${serial} ${Number(z)}-${Number(number)}`;

/** Of a receipt, and of what voids it. */
export const paymentOf = (documentId: string) => documentId.replace(/_void$/, '');

export const returnedPayments = (db: LocalDb): string[] =>
  db
    .all<{ id: string }>(
      `SELECT variables ->> '$.idempotencyKey' AS id FROM outbox_command WHERE rule = '${PAYMENT_RETURNED_RULE}'`,
    )
    .map(({ id }) => id);

/** What somebody is asked about on the till's own pages. */
const waitsForSomebody = ({ status, isRecorded }: LedgerRow) =>
  status === 'failed' || status === 'needs_check' || (status === 'completed' && !isRecorded);

/**
 * Where the paper, the payments and the tills tell a different story of the evening: each receipt that was paid for is one
 * document, or waits for somebody, and no printer has any other.
 */
export function disputedPaper(
  cloud: Cloud,
  tills: readonly LocalDb[],
  machines: readonly Pick<Machine, 'memory'>[],
  opening: number,
): string[] {
  const { payments, receipts } = cloud.state;
  const rows = tills.flatMap(rowsOf);
  const waiting = rows.filter(waitsForSomebody);
  const paper = new Map(
    machines.flatMap(({ memory }) =>
      memory.documents.map(({ zNumber, number, receipt }) => [
        nameOf(memory.serialNumber, zNumber, number),
        receipt.totalCents,
      ]),
    ),
  );
  // The guests have their money back: one document voids the other, and the cloud has neither.
  const returned = new Set(tills.flatMap(returnedPayments));
  let returnedCents = 0;
  for (const { id, kind, serial, z, number } of rows) {
    const name = nameOf(serial, z, number);
    if (!returned.has(paymentOf(id)) || !paper.has(name)) continue;
    if (kind === 'receipt') returnedCents += paper.get(name)!;
    paper.delete(name);
  }
  const problems: string[] = [];
  const paid = receipts
    .where('locationId', HOUSE)
    .map((receipt) => ({ receipt, payment: payments.get(receipt.paymentId)! }))
    .filter(({ payment }) => Date.parse(payment.createdAt) >= opening);
  let issuedCents = 0;
  for (const { receipt, payment } of paid) {
    const { id, status, numbers } = receipt;
    if (numbers === null) {
      const isSeenTo = status === 'discarded' || waiting.some((row) => row.id === id);
      if (!isSeenTo) problems.push(`${id} was paid for, has no receipt, and nobody is asked about it`);
      continue;
    }
    const name = nameOf(numbers.printerSerial, numbers.zRepNumber, numbers.fiscalNumber);
    const cents = paper.get(name);
    if (cents === undefined) problems.push(`${id} has the receipt ${name}, which no printer has, or another has too`);
    else if (cents !== payment.amountCents) problems.push(`${id}: ${payment.amountCents} paid, ${name} says ${cents}`);
    paper.delete(name);
    issuedCents += payment.amountCents;
  }

  // What is left on the roll belongs to no payment of the cloud.
  const twice = tills.flatMap(twiceIssued);
  let openCents = 0;
  for (const [name, cents] of paper) {
    openCents += cents;
    const isSeenTo =
      twice.some(({ amountCents }) => amountCents === cents) ||
      waiting.some(
        ({ status, serial, z, number, amountCents }) =>
          nameOf(serial, z, number) === name || (status === 'needs_check' && amountCents === cents),
      );
    if (!isSeenTo) problems.push(`${name} is on paper for ${cents} cents, and belongs to no payment`);
  }
  const printedCents = machines.reduce((sum, { memory }) => sum + memory.grandTotalCents, 0);
  const paidCents = issuedCents + openCents + returnedCents;
  if (printedCents !== paidCents)
    problems.push(`the printers come to ${printedCents} cents, their payments to ${paidCents}`);

  const stuck = rows.filter(({ status }) => status === 'queued' || status === 'printing');
  return [...problems, ...stuck.map(({ id, kind, status, error }) => `${kind} ${id} is still ${status}: ${error}`)];
}
