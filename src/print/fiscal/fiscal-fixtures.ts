import type { ReceiptJobDocument } from '../../domain/payments/receipt-job/payload';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { takePayment } from '../../store/payments/payment-fixtures';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import type { HubEntry } from '../stack/hub-entry';

export const TILL = { locationId: 'trattoria', terminalId: 'till' };
export const AT = '2026-03-05T20:30:00.000Z';

/** A till that drives the location's fiscal printers, unless another is named as the hub. */
export function newFiscalTill(
  printers: readonly (Partial<CatalogFiscalPrinter> & { id: string })[],
  { hub = TILL.terminalId } = {},
): LocalDb {
  const db = openTillDb(':memory:');
  setPrinters(db, printers);
  setHub(db, hub);
  return db;
}

export function setHub(db: LocalDb, fiscalHubTerminalId: string): void {
  const payload = { id: TILL.locationId, fiscalHubTerminalId } as never;
  replaceCatalog(db, 'locationHub', TILL.locationId, [{ id: TILL.locationId, payload }], AT);
}

export function setPrinters(db: LocalDb, printers: readonly (Partial<CatalogFiscalPrinter> & { id: string })[]): void {
  const rows = printers.map((printer, priority) => {
    const payload = {
      name: printer.id,
      connectionType: 'network',
      vendor: 'epson',
      enabled: true,
      priority,
      ip: '127.0.0.1',
      terminalId: null,
      vatMapping: '{"1000":2}',
      ...printer,
    } as CatalogFiscalPrinter;
    return { id: printer.id, payload };
  });
  replaceCatalog(db, 'fiscalPrinter', TILL.locationId, rows, AT);
}

/** Two pizzas. */
export function receiptOf(
  paymentId: string,
  { locationId = TILL.locationId, ...document }: Partial<ReceiptJobDocument> & { locationId?: string } = {},
): HubEntry {
  const line = { description: 'Margherita', quantity: 2, unitPriceCents: 850, vatRate: 1000, grossCents: 1700 };
  const payload = {
    action: 'print_receipt',
    paymentId,
    locationId,
    document: { amountCents: 1700, method: 'card', customerFiscalId: null, lines: [line], ...document },
  };
  return {
    id: paymentId,
    kind: 'receipt',
    subjectId: paymentId,
    amountCents: 1700,
    payload: JSON.stringify(payload),
    jobAt: AT,
    error: null,
  };
}

/** The same, for money that this till has taken. */
export function receiptPaidHere(db: LocalDb, ...receipt: Parameters<typeof receiptOf>): HubEntry {
  takePayment(db, receipt[0], { locationId: TILL.locationId });
  return receiptOf(...receipt);
}

export const voidOf = (paymentId: string, payload: object = {}): HubEntry => ({
  ...receiptOf(paymentId),
  id: `${paymentId}_void`,
  kind: 'void',
  amountCents: null,
  payload: JSON.stringify({ action: 'void_receipt', paymentId, locationId: TILL.locationId, ...payload }),
});

/** What the cloud will hear of a payment's documents, in order, in short. */
export const reportsOf = (db: LocalDb, paymentId: string): string[] =>
  queuedInLane(db, paymentId).map(({ kind, variables }) => {
    const { failure, reason } = JSON.parse(variables) as { failure?: string; reason?: string };
    return failure ? `${failure}: ${reason}` : kind;
  });
