import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import { printersForJob, usableFiscalPrinters } from '../../print/fiscal/printers/own-printers';
import type { CopyRoute } from '../../print/sheets/copy-route';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { readReceiptProvider } from '../../store/catalogue/readers/receipts';
import { readLocationHub } from '../../store/catalogue/readers/tills';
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
  /** The guest has to wait for the receipt. */
  comesLater: boolean;
}

const NO_PRINTER_TEXT =
  'Nessuna cassa di questa sede può emettere lo scontrino: controlla su Brimel le RT e quale cassa le usa.';
const SILENT_HUB_TEXT = 'La cassa che emette gli scontrini ora non risponde: lo scontrino esce quando torna in linea.';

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
  const isLeftToHub = destiny.kind === 'queued_to_hub';
  const isHubSilent = isLeftToHub && online && printing.isHubSilent();
  const sentence = isHubSilent ? SILENT_HUB_TEXT : documentDestinyText(destiny);
  const fromNobody = isLeftToHub && !hubPrintsForOthers(db, locationId) ? NO_PRINTER_TEXT : null;
  const blocked = fromNobody ?? (documentDestinyBlocks(destiny) ? sentence : null);
  return {
    notice: blocked === null ? sentence : null,
    blocked,
    emitsHere: documentDestinyEmitsHere(destiny),
    comesLater: isHubSilent || (!online && (isLeftToHub || destiny.kind === 'prints_here_later')),
  };
}

/** On the printers that the tills share: its own are for its own counter. */
function hubPrintsForOthers(db: LocalDb, locationId: string): boolean {
  const hubId = readLocationHub(db, locationId)?.fiscalHubTerminalId ?? null;
  if (hubId === null || hubId === readSelectedTerminalId(db)) return false;
  return usableFiscalPrinters(readFiscalPrinters(db, locationId).filter(({ terminalId }) => terminalId === null)).ok;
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
