import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import { PosReceiptsDocument } from '../../api/operations/customers/document-lists';
import {
  PosDiscardReceiptDocument,
  PosReceiptsByPaymentsDocument,
  PosReprintReceiptDocument,
  PosRerouteReceiptsToHubDocument,
} from '../../api/operations/payments/receipts';
import { ReceiptServerRefusal, type ReceiptServer } from '../stack/print-stack-deps';

export const SERVER_SILENT_TEXT = 'Brimel non risponde: riprova quando la cassa è in linea';
export const REPRINT_OFFLINE_TEXT = 'serve la connessione per ristampare';

/** A busy evening's. */
const LATEST = 100;

const REFUSALS: Partial<Record<string, string>> = {
  receipt_not_discardable:
    'questo scontrino non si può scartare: si scarta solo uno scontrino rifiutato e mai stampato',
  receipt_not_reprintable:
    'per Brimel questo scontrino non è stato rifiutato da questa cassa: controllalo in Documenti fiscali',
};

const ruleOf = (error: unknown) => (error instanceof GraphqlRequestError ? String(error.extensions?.rule) : '');

function inWords(error: unknown, silentText: string): Error {
  if (!(error instanceof GraphqlRequestError)) return new Error(silentText);
  const refusal =
    REFUSALS[ruleOf(error)] ??
    (error.code === 'PERMISSION_DENIED' ? 'questo accesso non ha il permesso per farlo' : null) ??
    (error.serverAnswered ? error.message : null);
  return refusal === null ? new Error(silentText) : new ReceiptServerRefusal(refusal);
}

/** Asks the cloud about receipts. What goes wrong is told in words for the operator. */
export function createReceiptServer({ execute }: GraphqlExecutor): ReceiptServer {
  const ask: GraphqlExecutor['execute'] = async (document, variables) => {
    try {
      return await execute(document, variables);
    } catch (error) {
      throw inWords(error, SERVER_SILENT_TEXT);
    }
  };
  return {
    receiptStates: async (locationId, paymentIds) =>
      (await ask(PosReceiptsByPaymentsDocument, { locationId, paymentIds })).receiptsByPayments,
    async withoutNumber(locationId) {
      const { receipts } = await ask(PosReceiptsDocument, { locationId, filter: null, after: null, first: LATEST });
      return receipts.nodes
        .map(({ receipt }) => receipt)
        .filter(({ fiscalNumber, voidedAt }) => fiscalNumber === null && voidedAt === null);
    },
    async reprint(input) {
      try {
        return { outcome: 'row', receipt: (await execute(PosReprintReceiptDocument, { input })).reprintReceipt };
      } catch (error) {
        if (ruleOf(error) === 'receipt_discarded') return { outcome: 'discarded' };
        throw inWords(error, REPRINT_OFFLINE_TEXT);
      }
    },
    async discard({ reason, ...document }) {
      await ask(PosDiscardReceiptDocument, { input: { ...document, ...(reason !== null && { reason }) } });
    },
    rerouteToHub: async (input) => (await ask(PosRerouteReceiptsToHubDocument, { input })).rerouteReceiptsToHub,
  };
}
