import { ledgerEntry } from '../../print/ledger/ledger-reads';
import { done, refused, type ReceiptActionResult } from '../../print/receipts/action-result';
import type { ReceiptOperations } from '../../print/receipts/receipt-operations';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice } from '../../store/settings/session-choice';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { paymentKeyOf } from '../../sync/send/payment-key';
import { returnPayment } from '../../sync/send/questions/return-payment';

/** Ends a payment whose money goes back to the guest, and its receipt with it: both or neither. */
export function voidAndReturn(
  db: LocalDb,
  receipts: Pick<ReceiptOperations, 'voidReturned'> | null,
  payment: FlaggedCommand,
): ReceiptActionResult {
  const paymentId = paymentKeyOf(payment.variables)!;
  const giveBack = () => returnPayment(db, payment);
  if (receipts) return receipts.voidReturned(paymentId, giveBack);
  if (ledgerEntry(db, paymentId)) {
    const next = isHandheldDevice(db) ? 'usa di nuovo questo dispositivo come cassa' : 'riprova tra poco';
    return refused(`la stampa non è avviata, e lo scontrino va annullato: ${next}`);
  }
  db.transaction(giveBack);
  return done('non c’era uno scontrino da annullare');
}
