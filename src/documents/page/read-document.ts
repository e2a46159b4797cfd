import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosDocumentInvoiceDocument,
  PosDocumentOrderDocument,
  PosDocumentReceiptDocument,
  receiptsAmong,
  type DocumentInvoice,
  type DocumentOrder,
  type DocumentReceipt,
} from '../../api/operations/customers/documents';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { DocumentParams } from '../../ui/routes/route-params';

export type FiscalDocument =
  | { kind: 'receipt'; receipt: DocumentReceipt }
  | { kind: 'invoice'; invoice: DocumentInvoice };

export type LoadedDocument = FiscalDocument & {
  orderId: string | null;
  /** Null when there is none, or when it can't be read. */
  order: DocumentOrder | null;
};

/** A receipt is found by the payment that it documents. */
async function readFiscalDocument(
  { execute }: GraphqlExecutor,
  locationId: string,
  document: DocumentParams,
): Promise<FiscalDocument> {
  if (document.kind === 'invoice') {
    const { invoice } = await execute(PosDocumentInvoiceDocument, { id: document.invoiceId, locationId });
    if (invoice) return { kind: 'invoice', invoice };
  } else {
    const answer = await execute(PosDocumentReceiptDocument, { paymentId: document.paymentId, locationId });
    const receipt = receiptsAmong(answer).find(({ kind }) => kind === 'sale');
    if (receipt) return { kind: 'receipt', receipt };
  }
  throw new Error('document_not_found');
}

export async function readDocument(
  cloud: GraphqlExecutor,
  locationId: string,
  asked: DocumentParams,
): Promise<LoadedDocument> {
  const document = await readFiscalDocument(cloud, locationId, asked);
  const { orderId } = document.kind === 'receipt' ? document.receipt : document.invoice;
  if (!orderId) return { ...document, orderId: null, order: null };
  try {
    const { order } = await cloud.execute(PosDocumentOrderDocument, { id: orderId, locationId });
    return { ...document, orderId, order };
  } catch (error) {
    log.warn('documento: ordine non leggibile', messageOf(error));
    return { ...document, orderId, order: null };
  }
}
