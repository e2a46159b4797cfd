import { receiptDocumentOf } from '../../domain/payments/receipt-job/read-payload';
import type { FiscalQueue } from '../fiscal/queue/fiscal-queue';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerEntry } from '../ledger/ledger-reads';
import { settleOwedReceipt } from '../ledger/owed-receipts';
import { recordJob } from '../ledger/record-job';
import { ledgerMarkUploaded } from '../ledger/upload-marks';
import { closeFromServer } from '../stack/close-from-server';
import type { HubEntry } from '../stack/hub-entry';
import type { StackCore } from '../stack/stack-core';
import { done, IN_ANOTHER_ACTION, notFailedText, refused, type ReceiptActionResult } from './action-result';

/**
 * Voids the receipt of a payment whose money goes back to the guest before the cloud has heard of it: only this till knows of
 * both. `giveBack` ends the payment, in the same transaction or not at all.
 */
export function createVoidReturned(core: StackCore, withdraw: FiscalQueue['withdraw']) {
  const { db, locationId, holders, now, enqueue } = core;

  const voidOf = ({ subjectId, amountCents, payload }: PrintLedgerEntry): HubEntry => {
    const lotteryCode = receiptDocumentOf(payload)?.lotteryCode;
    const job = { action: 'void_receipt', locationId, paymentId: subjectId, ...(lotteryCode && { lotteryCode }) };
    return {
      id: `${subjectId}_void`,
      kind: 'void',
      subjectId,
      amountCents,
      payload: JSON.stringify(job),
      jobAt: now().toISOString(),
      error: null,
    };
  };

  return (paymentId: string, giveBack: () => void): ReceiptActionResult => {
    const sale = ledgerEntry(db, paymentId);
    if (holders.holderOf(paymentId) === 'operator') return refused(IN_ANOTHER_ACTION);
    const isOnPaper = sale?.status === 'completed' && sale.fiscalNumber !== null;
    const isUntouched = sale === null || (['queued', 'failed'].includes(sale.status) && !holders.isOnItsWay(paymentId));
    if (!isOnPaper && !isUntouched && !withdraw(paymentId)) return refused(`lo scontrino ${notFailedText(sale)}`);

    const annulment = isOnPaper ? voidOf(sale) : null;
    db.transaction(() => {
      giveBack();
      settleOwedReceipt(db, paymentId);
      if (annulment) {
        ledgerMarkUploaded(db, 'receipt', paymentId);
        recordJob(db, annulment);
      } else if (sale) {
        withdraw(paymentId);
        closeFromServer(db, paymentId, 'discarded');
      }
    });
    if (annulment === null) return done('lo scontrino non era uscito: non esce più');
    void enqueue(annulment, { waitForOutcome: false });
    return done('l’annullo dello scontrino è in stampa');
  };
}
