import type { LocalDb } from '../../store/local-db';
import { isPaymentReturned } from '../../sync/send/questions/return-payment';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';

/** Its guest had the money back before the cloud heard of the payment: only this till knows of it, and nobody can be asked. */
export const isUnheardVoid = (
  db: LocalDb,
  { kind, subjectId }: Pick<PrintLedgerEntry, 'kind' | 'subjectId'>,
): boolean => kind === 'void' && isPaymentReturned(db, subjectId);
