import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import { resolveFiscalPrinter } from '../../printers/fiscal/printer-config';
import { printersIDrive, readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { readReceiptProvider } from '../../store/catalogue/readers/receipts';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { readSelectedTerminalId } from '../../store/settings/session-choice';
import {
  documentDestiny,
  documentDestinyBlocks,
  documentDestinyEmitsHere,
  documentDestinyText,
  type PreBillPrinter,
} from '../rules/document-destiny';
import { localResidualByRate } from '../rules/local-residual';
import type { CopyRoute } from './checkout-printing';
import type { CheckoutTill } from './checkout-till';

/** Where the document of a payment is made: one of the two sentences is set. */
export interface DocumentOutlook {
  notice: string | null;
  /** The document can't be chosen. */
  blocked: string | null;
  /** This till prints the receipt itself. */
  emitsHere: boolean;
}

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
    hasLocalFiscalPrinter: readFiscalPrinters(db, locationId).some(isUsable),
    drivesSalePrinter: drivesSalePrinter(db, locationId),
    canBuildDocument: localResidualByRate(db, orderId).ok,
    preBillPrinter: deliveryNote ? preBillPrinterOf(printing.copyRoute('prebill')) : 'unknown',
  });
  const sentence = documentDestinyText(destiny);
  const isBlocked = documentDestinyBlocks(destiny);
  return {
    notice: isBlocked ? null : sentence,
    blocked: isBlocked ? sentence : null,
    emitsHere: documentDestinyEmitsHere(destiny),
  };
}

const isUsable = (printer: CatalogFiscalPrinter) => printer.enabled && resolveFiscalPrinter(printer).ok;

/** The printers that no till owns serve the fiscal hub only while it has none of its own. */
function drivesSalePrinter(db: LocalDb, locationId: string): boolean {
  const terminalId = readSelectedTerminalId(db);
  if (terminalId === null) return false;
  const driven = printersIDrive(db, locationId, terminalId).filter(({ enabled }) => enabled);
  const own = driven.filter((printer) => printer.terminalId === terminalId);
  return (own.length > 0 ? own : driven).some(isUsable);
}

function preBillPrinterOf(route: CopyRoute): PreBillPrinter {
  if (route.ok) return 'present';
  return route.missing === null ? 'unknown' : (`no_${route.missing}` as const);
}
