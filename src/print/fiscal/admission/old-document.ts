import type { ServerReceipt } from '../../../api/operations/payments/receipts';
import type { HubEntry } from '../../stack/hub-entry';

/** "uncertain": the cloud has heard that a printer may have issued it already. */
export type ServerReceiptStatus = ServerReceipt['status'] | 'uncertain';

export type OldFiscalJobDecision =
  | 'close_issued'
  | 'close_discarded'
  | 'print'
  | 'ask_yesterday'
  | 'ask_uncertain'
  | 'retry_later';

/** The cloud knows a document by its payment and by whether it is a sale or a void. */
export const serverKindOf = ({ kind }: Pick<HubEntry, 'kind'>) => (kind === 'void' ? 'void' : 'sale');

export const serverReceiptAmong = (
  receipts: readonly ServerReceipt[],
  job: Pick<HubEntry, 'kind' | 'subjectId'>,
): ServerReceipt | null =>
  receipts.find(({ paymentId, kind }) => paymentId === job.subjectId && kind === serverKindOf(job)) ?? null;

export function serverStatusOf(receipt: ServerReceipt | null): ServerReceiptStatus | null {
  if (!receipt) return null;
  return receipt.status === 'pending' && receipt.printerFailure === 'uncertain' ? 'uncertain' : receipt.status;
}

/** What becomes of a document that waited too long to print without asking. Null: the cloud didn't answer. */
export function decideOldFiscalJob(
  serverStatus: ServerReceiptStatus | null,
  isFromToday: boolean,
): OldFiscalJobDecision {
  switch (serverStatus) {
    case 'issued':
      return 'close_issued';
    case 'discarded':
      return 'close_discarded';
    case 'uncertain':
      return 'ask_uncertain';
    case 'pending':
      // On another day it would count among that day's takings: the operator decides.
      return isFromToday ? 'print' : 'ask_yesterday';
    default:
      return 'retry_later';
  }
}
