import { originalReceiptOf } from '../../domain/payments/receipt-job/read-payload';
import type { LocalDb } from '../../store/local-db';
import { ledgerEntry } from './ledger-reads';

interface VoidedSale {
  zNumber: number | null;
  number: number | null;
  amountCents: number | null;
}

/** What a void cancels: as this till printed it, or else as the cloud told it. Null for every other job. */
export function voidedSaleOf(db: LocalDb, id: string): VoidedSale | null {
  const job = ledgerEntry(db, id);
  if (job?.kind !== 'void') return null;
  const sale = ledgerEntry(db, job.subjectId);
  const amountCents = sale?.amountCents ?? null;
  const printedHere = numbersOf(sale);
  return { ...(printedHere ?? numbersOf(originalReceiptOf(job.payload)) ?? NO_NUMBERS), amountCents };
}

const NO_NUMBERS = { zNumber: null, number: null };

function numbersOf(document: { zRepNumber: string | null; fiscalNumber: string | null } | null) {
  const zNumber = documentNumber(document?.zRepNumber);
  const number = documentNumber(document?.fiscalNumber);
  return zNumber === null || number === null ? null : { zNumber, number };
}

/** As the ledger has it from the printer; null for anything else. */
export function documentNumber(stored: string | null | undefined): number | null {
  const digits = stored?.trim() ?? '';
  return /^\d{1,9}$/.test(digits) ? Number(digits) : null;
}
