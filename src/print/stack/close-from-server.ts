import type { ServerReceipt } from '../../api/operations/payments/receipts';
import type { LocalDb } from '../../store/local-db';
import { ledgerMarkCompletedByServer } from '../ledger/ledger-moves';
import { noteLedger } from './note-ledger';

/** The cloud knows how the document ended, with its numbers if there are any: nothing prints, and nothing is reported. */
export function closeFromServer(
  db: LocalDb,
  id: string,
  how: 'issued' | 'discarded',
  receipt: ServerReceipt | null = null,
): void {
  const numbers = {
    fiscalNumber: receipt?.fiscalNumber ?? undefined,
    zRepNumber: receipt?.zRepNumber ?? undefined,
    fiscalDate: receipt?.fiscalDate ?? undefined,
    printerSerialNumber: receipt?.printerSerial ?? undefined,
  };
  noteLedger('markCompletedByServer', () => ledgerMarkCompletedByServer(db, id, how, numbers));
}
