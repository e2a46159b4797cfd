import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import { printersForJob, usableFiscalPrinters } from '../../print/fiscal/printers/own-printers';
import type { CopyRoute } from '../../print/sheets/copy-route';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { readReceiptProvider } from '../../store/catalogue/readers/receipts';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { readSelectedTerminalId } from '../../store/settings/session-choice';
import {
  documentDestiny,
  documentDestinyBlocks,
  documentDestinyEmitsHere,
  documentDestinyText,
  type PreBillPrinter,
} from '../rules/document-destiny';
import { localResidualByRate, residualAgrees } from '../rules/local-residual';
import type { CheckoutTill } from './checkout-till';

/** Where the document of a payment is made: one of the two sentences is set. */
export interface DocumentOutlook {
  notice: string | null;
  /** The document can't be chosen. */
  blocked: string | null;
  /** This till prints the receipt itself. */
  emitsHere: boolean;
}

const NO_LINK_TEXT =
  'Gli scontrini di questa sede escono da un’altra cassa, e da qui non si possono ancora mandare: incassa su quella.';
const NOT_SENT_TEXT =
  'Questa cassa non può ancora stampare lo scontrino di questo conto: se una parte l’ha presa un’altra cassa, incassa su quella.';

export function documentOutlook(
  { db, locationId, online, printing }: CheckoutTill,
  document: CheckoutDocument,
  orderId: string,
  deliveryNote: boolean,
): DocumentOutlook {
  const destiny = documentDestiny({
    document,
    online,
    deliveryNote,
    provider: readReceiptProvider(db, locationId),
    hasLocalFiscalPrinter: usableFiscalPrinters(readFiscalPrinters(db, locationId)).ok,
    drivesSalePrinter: drivesSalePrinter(db, locationId),
    canBuildDocument: knowsResidual(db, orderId),
    preBillPrinter: deliveryNote ? preBillPrinterOf(printing.copyRoute('prebill')) : 'unknown',
  });
  // Tills don't speak to each other yet: the receipt would never come out.
  const toAnotherTill = destiny.kind === 'queued_to_hub' ? NO_LINK_TEXT : null;
  // Nor does the cloud send them receipts. That blocks nothing: there may be no other till that could print this one.
  const sentence = destiny.kind === 'prints_here_later' ? NOT_SENT_TEXT : documentDestinyText(destiny);
  const blocked = toAnotherTill ?? (documentDestinyBlocks(destiny) ? sentence : null);
  return {
    notice: blocked === null ? sentence : null,
    blocked,
    emitsHere: documentDestinyEmitsHere(destiny),
  };
}

function knowsResidual(db: LocalDb, orderId: string): boolean {
  const residual = localResidualByRate(db, orderId);
  return residual.ok && residualAgrees(residual, remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents));
}

function drivesSalePrinter(db: LocalDb, locationId: string): boolean {
  const terminalId = readSelectedTerminalId(db);
  if (terminalId === null) return false;
  const till = { db, locationId, terminalId };
  return usableFiscalPrinters(printersForJob(till, { kind: 'receipt', ownPayment: true })).ok;
}

function preBillPrinterOf(route: CopyRoute): PreBillPrinter {
  if (route.ok) return 'present';
  return route.missing === null ? 'unknown' : (`no_${route.missing}` as const);
}
