import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import { PosVoidPhysicalReceiptDocument } from '../../api/operations/customers/documents';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { hasVoid, readPaymentReceipts } from './order-receipts';

/** "unanswered": the receipt may be void by now, or not. */
export type VoidOutcome = 'not_issued' | 'refused' | 'requested' | 'unanswered';

export const VOID_FAILURE_TEXTS: Record<Exclude<VoidOutcome, 'requested'>, string> = {
  not_issued: 'Lo scontrino non è ancora uscito dalla stampante: quando avrà il numero si potrà annullare',
  refused: 'L’annullo non è partito: riprova. Lo scontrino è ancora valido.',
  unanswered: 'Il server non ha risposto: l’annullo può essere già partito. Riapri la pagina prima di riprovare.',
};

/** Has the printer that issued a receipt void it. */
export async function voidReceipt(cloud: GraphqlExecutor, locationId: string, paymentId: string): Promise<VoidOutcome> {
  let failure: VoidOutcome = 'unanswered';
  try {
    await cloud.execute(PosVoidPhysicalReceiptDocument, { paymentId, locationId });
    return 'requested';
  } catch (error) {
    log.warn('scontrini: annullo non riuscito', messageOf(error));
    if (serverAnswered(error)) {
      if (error.extensions?.rule === 'receipt_not_issued') return 'not_issued';
      failure = 'refused';
    }
  }
  // The answer may be lost though the work was done, and a receipt that another till has voided isn't valid any more.
  const receipts = await readPaymentReceipts(cloud, locationId, paymentId).catch(() => []);
  return hasVoid(receipts) ? 'requested' : failure;
}
